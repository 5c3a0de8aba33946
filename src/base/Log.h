#pragma once

#include "base/Namespaces.h"

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace base {

enum class LogLevel { Debug, Info, Warning, Error, Exception };

// What the whole program has to say. Any thread may write; one sink at a time takes the lines.
using LogSink = std::function<void(LogLevel, std::string_view text)>;

void Log(LogLevel level, std::string_view text);
void LogException(const char* where);  // Call inside a catch block.

// Gives back the former sink, so that tests can put it back. An empty one writes to the standard error output.
LogSink SetLogSink(LogSink sink);

std::string_view Name(LogLevel level);
std::string TypeName(const std::type_info& type);  // As it is written in the source: client::Squad.

}  // namespace base
