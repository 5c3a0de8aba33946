/*
 * Pins down the socket protocol byte by byte, from single values up to whole packets. Objects are
 * written, compared with hex text and read back; messages go through WritePacket into a
 * PacketReader, which collects bytes by Append and gives finished messages by Next. Other tests
 * feed both readers input that is cut off, contradictory or oversized and expect a
 * std::runtime_error. PING_COMMAND is the sample message, and PacketOf frames handmade payloads.
 */
#include "protocol/socket/Packet.h"

#include "tests/protocol/Bytes.h"

#include <gmock/gmock.h>
#include <zlib.h>

using namespace protocol;
using testing::HasSubstr;
using testing::Pointee;
using testing::ThrowsMessage;

namespace {

const SocketMessage PING_COMMAND{
    SocketAction::Extension,
    SocketObject().Set("c", "ping").Set("r", -1).Set("p", SocketObject().Set("b", Bytes{FromHex("08 01")})),
};

// Header byte, then the length as two bytes, high one first: 300 becomes 01 2C. Payloads must stay
// below 65536 bytes, as higher bits of the length are cut off.
std::string PacketOf(const std::string& payload, int header = 0x80) {
    const size_t length = payload.size();
    return std::string{static_cast<char>(header), static_cast<char>(length >> 8), static_cast<char>(length)} + payload;
}

}  // namespace

TEST(SocketObject, IsWrittenAsTheServerReadsIt) {
    struct Case {
        SocketValue value;
        const char* bytes;
    };
    // The first byte is the type and tells how the rest is read. A text has a length of two bytes,
    // raw bytes one of four, a list a count of two. "né" has length 3, as bytes count and not
    // letters.
    const Case cases[] = {
        {{}, "00"},
        {true, "01 01"},
        {int8_t{-2}, "02 FE"},
        {int16_t{1005}, "03 03 ED"},
        {-1, "04 FF FF FF FF"},
        {int64_t{1} << 32, "05 00 00 00 01 00 00 00 00"},
        {1.5f, "06 3F C0 00 00"},
        {-2.0, "07 C0 00 00 00 00 00 00 00"},
        {"né", "08 00 03 6E C3 A9"},
        {std::vector<bool>{true, false}, "09 00 02 01 00"},
        {Bytes{"ab"}, "0A 00 00 00 02 61 62"},
        {std::vector<int16_t>{1}, "0B 00 01 00 01"},
        {std::vector<int32_t>{1}, "0C 00 01 00 00 00 01"},
        {std::vector<int64_t>{1}, "0D 00 01 00 00 00 00 00 00 00 01"},
        {std::vector<float>{1}, "0E 00 01 3F 80 00 00"},
        {std::vector<double>{1}, "0F 00 01 3F F0 00 00 00 00 00 00"},
        {std::vector<std::string>{"a", ""}, "10 00 02 00 01 61 00 00"},
        {std::vector<SocketValue>{true, {}}, "11 00 02 01 01 00"},
        {SocketObject().Set("a", true), "12 00 01 00 01 61 01 01"},
    };
    for (const auto& [value, bytes] : cases) {
        const std::string written = SocketObject().Set("x", value).Write();
        // The prefix is the object around the value: type 12, one entry, a name of one byte, 78
        // for x.
        EXPECT_EQ(ToHex(written), std::string("12 00 01 00 01 78 ") + bytes);
        // Writing again must give the same bytes, so a number keeps its width.
        EXPECT_EQ(ToHex(SocketObject::Read(written).Write()), ToHex(written));
    }

    // A length of two bytes ends at 65535, so this text can't be written the way "né" is.
    const std::string novel(70000, 'a');
    const auto read = SocketObject::Read(SocketObject().Set("x", novel).Write());
    EXPECT_THAT(read.Text("x"), Pointee(novel));
}

TEST(SocketObject, GivesWhatIsThere) {
    // The later n takes the place of the earlier, though its type differs. Asking for the wrong
    // type gives nothing, neither a conversion nor an exception.
    auto object = SocketObject().Set("n", int8_t{5}).Set("t", "x").Set("n", int64_t{7});
    EXPECT_EQ(object.Number("n"), 7);
    EXPECT_EQ(object.Number("t"), std::nullopt);
    EXPECT_EQ(object.Text("n"), nullptr);
    EXPECT_EQ(object.Object("missing"), nullptr);
}

TEST(SocketObject, RefusesBrokenBytes) {
    std::string nested = "\x12", crowded = FromHex("12 00 02");
    for (int i = 0; i < 1000; ++i) nested += FromHex("00 01 00 00 12");
    // Two lists of 65535 nulls each: one byte per value, 131070 values in all.
    for (int list = 0; list < 2; ++list) crowded += FromHex("00 00 11 FF FF") + std::string(0xFFFF, '\0');
    for (const std::string& bytes : {
             std::string(),
             FromHex("11 00 00"),                             // A list.
             FromHex("12 00 00 00"),                          // Something left over.
             FromHex("12 00 01 00 01 61"),                    // A name without a value.
             FromHex("12 00 01 00 01 61 0A FF FF FF FF 61"),  // Four gigabytes of which one byte is there.
             FromHex("12 00 01 00 01 61 0D FF FF 00"),        // Numbers,
             FromHex("12 00 01 00 01 61 11 FF FF 00"),        // and values that are not there.
             FromHex("12 00 01 00 01 61 13 00"),              // An object of some class.
             nested,
             crowded,
         })
        EXPECT_THROW(SocketObject::Read(bytes), std::runtime_error) << ToHex(bytes.substr(0, 30));
}

TEST(PacketReader, PutsMessagesTogether) {
    // The length 0x36 is 54. The outer object holds the action as a, 0x0D for Extension, and the
    // parameters as p, in the order they were set.
    const std::string bytes = WritePacket(PING_COMMAND, {});
    EXPECT_EQ(ToHex(bytes),
              "80 00 36 12 00 03 00 01 63 02 01 00 01 61 03 00 0D 00 01 70 12 00 03 00 01 63 08 00 04 70 69 6E 67 "
              "00 01 72 04 FF FF FF FF 00 01 70 12 00 01 00 01 62 0A 00 00 00 02 08 01");

    PacketReader reader;
    int messages = 0;
    // One byte at a time, so that header, length and payload all get split. The middle packet is
    // compressed, as its 54 bytes exceed 10.
    for (const char byte : bytes + WritePacket(PING_COMMAND, {.compressAbove = 10}) + bytes) {
        reader.Append({&byte, 1});
        while (const auto message = reader.Next()) {
            ++messages;
            EXPECT_EQ(message->action, SocketAction::Extension);
            EXPECT_THAT(message->parameters.Text("c"), Pointee(std::string("ping")));
            EXPECT_THAT(message->parameters.Object("p")->Data("b"), Pointee(FromHex("08 01")));
        }
    }
    EXPECT_EQ(messages, 3);
}

TEST(PacketReader, ReadsLongPackets) {
    const SocketMessage message{SocketAction::Login, SocketObject().Set("x", Bytes{std::string(100'000, 'a')})};
    for (const PacketLimits limits : {PacketLimits{}, PacketLimits{.compressAbove = 1000}}) {
        PacketReader reader;
        reader.Append(WritePacket(message, limits));
        EXPECT_EQ(reader.Next()->parameters.Data("x")->size(), 100'000);
        EXPECT_FALSE(reader.Next());
    }
    EXPECT_THROW(WritePacket(message, {.largest = 5000}), std::length_error);
}

TEST(PacketReader, RefusesBrokenPackets) {
    for (const std::string& bytes : {
             FromHex("00"),                        // Not binary,
             FromHex("C0"),                        // encrypted
             FromHex("90"),                        // or tunnelled.
             PacketOf(FromHex("12 00 00")),        // Neither controller nor action.
             PacketOf(FromHex("78 9C 01"), 0xA0),  // Cut off,
             PacketOf("nonsense", 0xA0),           // and never compressed.
         }) {
        PacketReader reader;
        reader.Append(bytes);
        EXPECT_THROW(reader.Next(), std::runtime_error) << ToHex(bytes.substr(0, 30));
    }
}

TEST(PacketReader, RefusesTooMuchBeforeItHasIt) {
    std::string bomb(100'000, '\0');  // Ten thousand of its bytes unpack to ten million.
    // In goes the room there is, out comes the size used, to which bomb is then cut.
    uLongf length = bomb.size();
    const std::string zeros(10'000'000, '\0');
    compress(reinterpret_cast<Bytef*>(bomb.data()), &length, reinterpret_cast<const Bytef*>(zeros.data()),
             zeros.size());
    bomb.resize(length);

    // The first announces four gigabytes and brings none of them; the second is small and grows
    // only when unpacked. The message is checked too, so that failing for another reason doesn't
    // count.
    for (const std::string& bytes : {FromHex("88 FF FF FF FF"), PacketOf(bomb, 0xA0)}) {
        PacketReader reader;
        reader.Append(bytes);
        EXPECT_THAT([&] { reader.Next(); }, ThrowsMessage<std::runtime_error>(HasSubstr("too large")));
    }
}
