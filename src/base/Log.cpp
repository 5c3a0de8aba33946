#include "base/Log.h"

#include "base/LogObserver.h"

#include <cxxabi.h>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>
#include <utility>

namespace base {

namespace {
std::mutex mutex;
LogSink mainSink, observer;

void WriteLine(LogLevel level, std::string_view text) {
    const std::string line = "[" + std::string(Name(level)) + "] " + std::string(text) + "\n";
    std::fwrite(line.data(), 1, line.size(), stderr);
}
}  // namespace

std::string_view Name(LogLevel level) {
    constexpr std::string_view names[] = {"Debug", "Info", "Warning", "Error", "Exception"};
    return names[static_cast<int>(level)];
}

std::string TypeName(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    return name ? name.get() : type.name();
}

void Log(LogLevel level, std::string_view text) {
    LogSink sink;
    {
        const std::lock_guard lock(mutex);
        sink = mainSink;
        if (observer) observer(level, text);
    }
    (sink ? sink : WriteLine)(level, text);  // Outside the lock: a sink may log itself.
}

void SetLogObserver(LogSink next) {
    const std::lock_guard lock(mutex);
    observer = std::move(next);
}

void LogException(const char* where) {
    std::string text = where;
    try {
        throw;
    } catch (const std::exception& e) { text += std::string(": ") + e.what(); } catch (...) {
    }
    Log(LogLevel::Exception, text);
}

LogSink SetLogSink(LogSink sink) {
    const std::lock_guard lock(mutex);
    LogSink former = std::exchange(mainSink, std::move(sink));
    return former ? former : WriteLine;
}

}  // namespace base
