#include "protocol/Records.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>
#include <google/protobuf/wire_format_lite.h>
#include <pvp.pb.h>
#include <climits>
#include <set>
#include <unordered_map>

namespace protocol {
namespace {

using google::protobuf::DynamicCastToGenerated;
using google::protobuf::FieldDescriptor;
using google::protobuf::internal::WireFormatLite;

constexpr std::string_view BARE_TEXT = "google.protobuf.StringValue";

// protobuf takes the memory that a text claims to need as long as the part around it claims to be longer still,
// and notices the end of the bytes only then. So every part must lie within the one around it first.
bool PartsFit(google::protobuf::io::CodedInputStream& input, const google::protobuf::Descriptor& type) {
    while (const uint32_t tag = input.ReadTag()) {
        const auto* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
        const bool isPart = field && field->message_type() &&
                            WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
        if (!isPart) {
            if (!WireFormatLite::SkipField(&input, tag)) return false;
            continue;
        }
        int length = 0;
        if (!input.ReadVarintSizeAsInt(&length) || length > input.BytesUntilLimit()) return false;
        const auto [limit, depthLeft] = input.IncrementRecursionDepthAndPushLimit(length);
        if (depthLeft < 0 || !PartsFit(input, *field->message_type())) return false;
        if (!input.DecrementRecursionDepthAndPopLimit(limit)) return false;
    }
    return input.ConsumedEntireMessage();
}

bool PartsFit(std::string_view bytes, const google::protobuf::Descriptor& type) {
    google::protobuf::io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes.data()),
                                                 static_cast<int>(bytes.size()));
    input.PushLimit(static_cast<int>(bytes.size()));
    return PartsFit(input, type);
}

// Only entries of maps are declared inside the record that has them.
bool IsMap(const FieldDescriptor* field) {
    return field->message_type() && field->message_type()->containing_type() == field->containing_type();
}

template <class Visit>
void ForEachPart(Record& record, const FieldDescriptor* field, const Visit& visit) {
    const auto* access = record.GetReflection();
    if (!field->is_repeated()) return visit(*access->MutableMessage(&record, field));
    for (int i = 0; i < access->FieldSize(record, field); ++i)
        visit(*access->MutableRepeatedMessage(&record, field, i));
}

std::string KeyOf(const Record& entry) {
    const auto* key = entry.GetDescriptor()->FindFieldByName("key");
    const auto* access = entry.GetReflection();
    return key->cpp_type() == FieldDescriptor::CPPTYPE_STRING ? access->GetString(entry, key)
                                                              : std::to_string(access->GetInt32(entry, key));
}

// The last value of a key counts, at the place of the first.
void MergeEqualKeys(Record& record, const FieldDescriptor* map) {
    const auto* access = record.GetReflection();
    std::unordered_map<std::string, int> places;
    int kept = 0;
    for (int i = 0; i < access->FieldSize(record, map); ++i) {
        const Record& entry = access->GetRepeatedMessage(record, map, i);
        const auto [place, isNew] = places.emplace(KeyOf(entry), kept);
        if (isNew)
            access->SwapElements(&record, map, i, kept++);
        else
            access->MutableRepeatedMessage(&record, map, place->second)->CopyFrom(entry);
    }
    while (access->FieldSize(record, map) > kept) access->RemoveLast(&record, map);
}

void Tidy(Record& record) {
    const auto* access = record.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    access->ListFields(record, &fields);
    for (const auto* field : fields) {
        if (IsMap(field))
            MergeEqualKeys(record, field);
        else if (field->message_type())
            ForEachPart(record, field, Tidy);
        else if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && access->GetFloat(record, field) == 0)
            access->ClearField(&record, field);  // -0 would count as a value of its own.
    }
}

void BlankSecrets(Record& record) {
    static const std::set<std::string_view> secrets{
        "common.AuthToken.data",
        "vamra.Account.login",
        "vamra.DetailedProfile.ReceiptsEntry.key",
        "vamra.DetailedProfile.ReceiptsEntry.value",
        "vamra.ReferralInfo.referral_code",
    };
    const auto* access = record.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    access->ListFields(record, &fields);
    for (const auto* field : fields)
        if (field->message_type())
            ForEachPart(record, field, BlankSecrets);
        else if (secrets.contains(field->full_name()))
            access->SetString(&record, field, "***");
}

std::vector<const FieldDescriptor*> MapFields() {
    std::vector<const FieldDescriptor*> maps;
    for (const auto* file : {vamra::Formation::descriptor()->file(), vamra::Profile::descriptor()->file()})
        for (int m = 0; m < file->message_type_count(); ++m)
            for (int f = 0; f < file->message_type(m)->field_count(); ++f)
                if (const auto* field = file->message_type(m)->field(f); IsMap(field)) maps.push_back(field);
    return maps;
}

// False when the record is neither one change nor a list of changes.
bool AddResourceUpdates(const Record& record, std::vector<const vamra::ResourceUpdate*>& updates) {
    if (const auto* update = DynamicCastToGenerated<vamra::ResourceUpdate>(&record)) {
        updates.push_back(update);
        return true;
    }
    const auto* list = DynamicCastToGenerated<vamra::ResourceUpdateList>(&record);
    if (!list) return false;
    for (const auto& update : list->resource_updates()) updates.push_back(&update);
    return true;
}

}  // namespace

std::shared_ptr<Record> Create(std::string_view name) {
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(std::string(name));
    if (!type) return nullptr;
    return std::shared_ptr<Record>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

bool Decode(std::string_view bytes, Record& record) {
    // Otherwise every broken record writes lines of its own to the standard error output.
    static const auto quiet = google::protobuf::SetLogHandler(nullptr);
    static_cast<void>(quiet);

    if (bytes.size() > INT_MAX || !PartsFit(bytes, *record.GetDescriptor())) return false;
    if (!record.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) return false;
    record.DiscardUnknownFields();
    Tidy(record);
    return true;
}

bool Equal(const Record& a, const Record& b) {
    if (a.GetDescriptor() != b.GetDescriptor()) return false;
    static const auto maps = MapFields();
    google::protobuf::util::MessageDifferencer differencer;
    for (const auto* map : maps) differencer.TreatAsMap(map, map->message_type()->FindFieldByName("key"));
    return differencer.Compare(a, b);
}

std::string Text(const Record& record) {
    if (record.GetDescriptor()->full_name() == BARE_TEXT) return "\"***\"";  // May be a friend's referral code.
    const std::unique_ptr<Record> copy(record.New());
    copy->CopyFrom(record);
    BlankSecrets(*copy);
    std::string text;
    const auto status = google::protobuf::util::MessageToJsonString(*copy, &text);
    return status.ok() ? text : "(" + record.GetTypeName() + ": " + status.ToString() + ")";
}

std::vector<const vamra::ResourceUpdate*> ResourceUpdates(const Record& answer) {
    std::vector<const vamra::ResourceUpdate*> updates;
    if (const auto* match = DynamicCastToGenerated<vamra::MatchFinish>(&answer))
        AddResourceUpdates(match->shop_pack_reward().resource_updates(), updates);
    if (AddResourceUpdates(answer, updates)) return updates;

    const auto* access = answer.GetReflection();
    for (int i = answer.GetDescriptor()->field_count(); i-- > 0;) {
        const auto* field = answer.GetDescriptor()->field(i);
        if (!field->message_type() || field->is_repeated() || !access->HasField(answer, field)) continue;
        if (AddResourceUpdates(access->GetMessage(answer, field), updates)) break;
    }
    return updates;
}

}  // namespace protocol
