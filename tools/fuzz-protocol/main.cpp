// Feeds damaged bytes to everything that reads from the network: fuzz-protocol [seconds [seed]].
// None may crash, hang or take much more memory than its length; the bytes that do are printed.

#include "protocol/Records.h"
#include "protocol/socket/Packet.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <malloc.h>
#include <tournament.pb.h>
#include <unistd.h>
#include <zlib.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <random>

namespace {

using google::protobuf::FieldDescriptor;
using protocol::Record;

// Applied after the damage, which can lengthen a record.
constexpr size_t LONGEST_INPUT = 4096;
constexpr unsigned SECONDS_FOR_ONE = 5;

// Bytes held through new at this moment, kept by the operators below. What C code takes from
// malloc directly is not counted.
size_t memoryNow = 0;
// The highest memoryNow since Watch last set it back.
size_t memoryPeak = 0;

std::mt19937_64 dice;
// Global, like the input, so that Fail can print both from a signal handler, which gets no
// arguments of ours.
const char* reader = "";
std::string input;

size_t Roll(size_t sides) { return dice() % sides; }

// Prints the input in hexadecimal so that the case can be repeated, and leaves by _Exit, without
// destructors, since the state may be broken.
[[noreturn]] void Fail(const char* why) {
    std::fprintf(stderr, "%s: %s reads %zu bytes:", reader, why, input.size());
    for (const unsigned char byte : input) std::fprintf(stderr, " %02X", byte);
    std::fprintf(stderr, "\n");
    std::_Exit(1);
}

// Goes through the fields by reflection, so a new field needs no change here as long as its kind
// has a case. The depth ends the recursion for messages that contain their own type.
void FillAtRandom(Record& record, int depth) {
    const auto* access = record.GetReflection();
    const auto* type = record.GetDescriptor();
    for (int i = 0; i < type->field_count(); ++i) {
        const auto* field = type->field(i);
        if (Roll(3) == 0) continue;
        // The shift makes short numbers as common as long ones: by 60 it leaves 0 to 15, one byte
        // on the wire, while without it the top bit may be set, and a negative int64 takes ten
        // bytes.
        const auto number = static_cast<int64_t>(dice() >> Roll(64));
        // Sets a single field once, or adds 0 to 3 values to a repeated one.
        const auto put = [&](auto set, auto add, auto value) {
            if (!field->is_repeated()) return (access->*set)(&record, field, value);
            for (size_t n = Roll(4); n-- > 0;) (access->*add)(&record, field, value);
        };
        using R = google::protobuf::Reflection;
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                put(&R::SetInt32, &R::AddInt32, static_cast<int32_t>(number));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                put(&R::SetInt64, &R::AddInt64, number);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                put(&R::SetBool, &R::AddBool, true);
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                put(&R::SetFloat, &R::AddFloat, 0.5f);
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                // Goes by number and not by descriptor, so a number that the enum does not define
                // can occur too.
                put(&R::SetEnumValue, &R::AddEnumValue, static_cast<int>(Roll(20)));
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                put(&R::SetString, &R::AddString, std::string(Roll(20), 'a'));
                break;
            case FieldDescriptor::CPPTYPE_MESSAGE:
                if (depth == 0) break;
                if (!field->is_repeated()) {
                    FillAtRandom(*access->MutableMessage(&record, field), depth - 1);
                    break;
                }
                for (size_t n = Roll(4); n-- > 0;) FillAtRandom(*access->AddMessage(&record, field), depth - 1);
                break;
            default:
                break;
        }
    }
}

// Makes up to five changes, one after the other. One input in six gets none, so that sound bytes
// are read as well.
void Damage(std::string& bytes) {
    static constexpr unsigned char EDGES[] = {0x00, 0x01, 0x7F, 0x80, 0xFF, 0x08, 0x0A, 0x12, 0x22};
    // Erasing and cutting can leave nothing, and Roll(0) would divide by zero, hence the check
    // before each change.
    for (size_t n = Roll(6); n-- > 0 && !bytes.empty();) {
        const size_t at = Roll(bytes.size());
        // From 0 to 16 bytes, but not past the end: at 7 of 10 bytes it is 0 to 3.
        const size_t length = Roll(std::min<size_t>(bytes.size() - at, 16) + 1);
        switch (Roll(6)) {
            case 0:
                bytes[at] ^= static_cast<char>(1 << Roll(8));
                break;
            case 1:
                bytes[at] = static_cast<char>(EDGES[Roll(std::size(EDGES))]);
                break;
            case 2:
                bytes.erase(at, length);
                break;
            case 3:
                bytes.insert(Roll(bytes.size()), bytes.substr(at, length));
                break;
            case 4:
                bytes.insert(at, Roll(16), static_cast<char>(EDGES[Roll(std::size(EDGES))]));
                break;
            case 5:
                // Cuts off the tail, as when a message breaks off; at 0 nothing is left.
                bytes.resize(at);
                break;
        }
    }
}

// Reads the damaged input, which may take so much memory for each of that many bytes.
template <class F>
auto Watch(size_t memoryForByte, size_t bytes, const F& read) {
    const size_t before = memoryNow;
    // Starts the peak at the present level, so that earlier and larger inputs do not count against
    // this one.
    memoryPeak = before;
    // Nothing stops this alarm but the next one, so the time also covers what the caller does with
    // the result.
    alarm(SECONDS_FOR_ONE);
    auto result = read();
    // The fixed part leaves room for what a read takes whatever its length: 10 bytes at 300 each
    // may take 65536 + 3000 = 68536.
    if (memoryPeak - before > 65536 + bytes * memoryForByte) Fail("too much memory");
    return result;
}

bool TryRecord() {
    // Gathered once, from the descriptors linked into the program; each name here must be found
    // among them. Message types nested in others are not drawn by themselves.
    static const auto types = [] {
        std::vector<const google::protobuf::Descriptor*> all;
        for (const char* name : {"common", "resource", "alliance", "team", "pack", "champ", "marathon", "vamra", "pvp",
                                 "tournament", "google/protobuf/wrappers"}) {
            const auto* file =
                vamra::PvPTournament::descriptor()->file()->pool()->FindFileByName(name + std::string(".proto"));
            for (int i = 0; i < file->message_type_count(); ++i) all.push_back(file->message_type(i));
        }
        return all;
    }();
    const auto& name = types[Roll(types.size())]->full_name();
    // The name belongs to the descriptor, which stays, so the pointer remains valid after this
    // function.
    reader = name.c_str();
    const auto record = protocol::Create(name);
    FillAtRandom(*record, static_cast<int>(Roll(4)));
    input = record->SerializeAsString();
    Damage(input);
    input.resize(std::min(input.size(), LONGEST_INPUT));

    const auto read = protocol::Create(name);
    // An empty footballer takes two bytes of input and some 250 of memory.
    if (!Watch(300, input.size(), [&] { return protocol::Decode(input, *read); })) return false;

    // The first writing is compared with the second, not with the input: damaged input may hold
    // fields in another order or twice and still be readable, but what we write ourselves must
    // come back the same.
    const std::string written = read->SerializeAsString();
    const auto again = protocol::Create(name);
    if (!protocol::Decode(written, *again) || again->SerializeAsString() != written) Fail("not the same when written");
    // The results do not matter here. These three have to cope with whatever Decode accepts.
    protocol::Equal(*read, *again);
    protocol::Text(*read);
    protocol::ResourceUpdates(*read);
    return true;
}

// Lists and objects are cases 8 and 9, which Roll(8) cannot give, so at depth 0 the nesting ends.
protocol::SocketValue RandomValue(int depth) {
    switch (Roll(depth > 0 ? 10 : 8)) {
        case 0:
            return {};
        case 1:
            return Roll(2) == 0;
        case 2:
            return static_cast<int16_t>(dice());
        case 3:
            return static_cast<int64_t>(dice());
        case 4:
            return std::string(Roll(10), 'a');
        case 5:
            return protocol::Bytes{std::string(Roll(50), 'b')};
        case 6:
            return std::vector<int32_t>(Roll(10), 7);
        case 7:
            return std::vector<std::string>(Roll(5), "c");
        case 8: {
            std::vector<protocol::SocketValue> list(Roll(5));
            for (auto& value : list) value = RandomValue(depth - 1);
            return list;
        }
        default: {
            protocol::SocketObject object;
            for (size_t n = Roll(5); n-- > 0;)
                object.Set(std::string(1, static_cast<char>('a' + n)), RandomValue(depth - 1));
            return object;
        }
    }
}

// Puts three bytes before the compressed payload: 0xA0, left from the fill, and the length with
// its high byte first. A length of 300 becomes 01 2C; it must stay below 65536 to fit.
std::string Compressed(const std::string& payload) {
    uLongf length = compressBound(payload.size());
    std::string packet(3 + length, '\xA0');
    // On entry the length is the room in the packet, afterwards what was used. The header and the
    // final size therefore have to be written after this call.
    compress(reinterpret_cast<Bytef*>(packet.data() + 3), &length, reinterpret_cast<const Bytef*>(payload.data()),
             payload.size());
    packet[1] = static_cast<char>(length >> 8);
    packet[2] = static_cast<char>(length);
    packet.resize(3 + length);
    return packet;
}

// Damaged before or after it is compressed, and received in pieces.
bool TryPackets() {
    reader = "a packet";
    // Decided for the whole input, because it also sets the memory limit below; of such an input
    // about half of the packets are compressed.
    const bool isCompressed = Roll(3) == 0;
    input.clear();
    for (size_t n = 1 + Roll(3); n-- > 0;) {
        const auto parameters = protocol::SocketObject().Set("p", RandomValue(3));
        std::string packet = protocol::WritePacket({protocol::SocketAction::Extension, parameters}, {});
        if (isCompressed && Roll(2) == 0) {
            // Leaves out the first three bytes, for which Compressed writes its own. Damage done
            // here is still there once the payload is unpacked, where damage to compressed bytes
            // would mostly fail to unpack.
            std::string payload = packet.substr(3);
            Damage(payload);
            packet = Compressed(payload);
        }
        input += packet;
    }
    // Hits the headers and lengths too, and can shift where the next packet seems to begin.
    if (Roll(2) == 0) Damage(input);

    // A value without content takes one byte of input and some 100 of memory while its list grows.
    // A compressed byte can stand for a thousand.
    return Watch(isCompressed ? 150 * 1032 : 150, input.size(), [&] {
        protocol::PacketReader packets;
        try {
            for (size_t at = 0, length; at < input.size(); at += length) {
                // At least 1, so the loop ends. A piece that would go past the end is shortened by
                // substr.
                length = 1 + Roll(input.size());
                packets.Append(std::string_view(input).substr(at, length));
                while (const auto message = packets.Next()) protocol::WritePacket(*message, {});
            }
            return true;
        } catch (const std::runtime_error&) { return false; }
    });
}

}  // namespace

// Not inlined: g++ would take malloc and free in new and delete for a mistake.
[[gnu::noinline]] void* operator new(size_t size) {
    // Counts the usable size, which may exceed the request, because delete can ask for the same
    // number again; the requested size would leave the count drifting.
    void* memory = std::malloc(size);
    // Ends the program where the usual operator would throw, so a huge request shows up with its
    // input.
    if (!memory) Fail("out of memory");
    memoryNow += malloc_usable_size(memory);
    memoryPeak = std::max(memoryPeak, memoryNow);
    return memory;
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    // Has to be asked before the memory is freed. For null it is 0, so deleting null changes
    // nothing.
    memoryNow -= malloc_usable_size(memory);
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept { operator delete(memory); }

int main(int count, char** arguments) {
    const auto seconds = std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 60);
    const uint64_t seed = count > 2 ? std::strtoull(arguments[2], nullptr, 10) : std::random_device{}();
    std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
    // Fail leaves without flushing stdout, and without the seed a failure could not be repeated.
    std::fflush(stdout);
    dice.seed(seed);
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(signal, [](int) { Fail("crash"); });
    std::signal(SIGALRM, [](int) { Fail("too slow"); });

    size_t tried = 0, accepted = 0;
    // The clock decides how many inputs there are, the seed which ones: a longer run with the same
    // seed begins with the same inputs.
    for (const auto end = std::chrono::steady_clock::now() + seconds; std::chrono::steady_clock::now() < end; ++tried)
        accepted += Roll(2) == 0 ? TryRecord() : TryPackets();
    std::printf("%zu inputs, %zu of them readable\n", tried, accepted);
}
