#include "app/InGameEvent.h"

#include "base/EnumNames.h"

namespace client {

std::span<const std::pair<std::string_view, InGameEvent>> Names(InGameEvent) {
    return EnumNames<InGameEvent, static_cast<int>(InGameEvent::GetProfileError)>();
}

}  // namespace client
