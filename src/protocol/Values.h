#pragma once

#include <google/protobuf/type.pb.h>
#include <google/protobuf/wrappers.pb.h>

#include <cstdint>
#include <string>

// Requests that say a single thing: Request(ServerCmd::Training, protocol::Int32(player.id())).
namespace protocol {

inline google::protobuf::Int32Value Int32(int32_t value) {
    google::protobuf::Int32Value record;
    record.set_value(value);
    return record;
}
inline google::protobuf::Int64Value Int64(int64_t value) {
    google::protobuf::Int64Value record;
    record.set_value(value);
    return record;
}
inline google::protobuf::BoolValue Bool(bool value) {
    google::protobuf::BoolValue record;
    record.set_value(value);
    return record;
}
inline google::protobuf::StringValue Text(std::string value) {
    google::protobuf::StringValue record;
    record.set_value(std::move(value));
    return record;
}
// The value of an enumeration, such as a resource.
inline google::protobuf::EnumValue Number(int value) {
    google::protobuf::EnumValue record;
    record.set_number(value);
    return record;
}

}  // namespace protocol
