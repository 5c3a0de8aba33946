#include "devtools/console/StackTrace.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <execinfo.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <regex>

namespace client {
namespace {

constexpr int MOST_CALLERS = 24;

// Empty when the program was stripped of its names.
std::string SymbolAt(const void* returnAddress) {
    const backtrace_error_callback ignore = [](void*, const char*, int) {};
    static backtrace_state* const program = backtrace_create_state(nullptr, false, ignore, nullptr);
    const backtrace_syminfo_callback keep = [](void* symbol, uintptr_t, const char* name, uintptr_t, uintptr_t) {
        if (name) *static_cast<std::string*>(symbol) = name;
    };
    std::string symbol;
    if (program) backtrace_syminfo(program, reinterpret_cast<uintptr_t>(returnAddress) - 1, keep, ignore, &symbol);
    return symbol;
}

// "client::Match::Enter", without result, parameters and template arguments.
std::string FunctionOf(const std::string& symbol) {
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, nullptr), &std::free);
    static const std::regex UNNAMED(R"(\(anonymous namespace\)::)");
    std::string name = std::regex_replace(readable ? readable.get() : symbol, UNNAMED, "");
    name = name.substr(0, std::min(name.find_first_of("(<"), name.find("::{lambda")));
    return name.substr(name.rfind(' ') + 1);
}

}  // namespace

StackTrace StackTrace::Here() {
    void* callers[MOST_CALLERS];
    StackTrace trace;
    trace._callers.assign(callers, callers + backtrace(callers, MOST_CALLERS));
    return trace;
}

std::string StackTrace::ToString() const {
    std::string lines;
    for (const void* caller : _callers) {
        const std::string function = FunctionOf(SymbolAt(caller));
        if (function.starts_with("base::Log"))
            lines.clear();
        else if (!function.empty() && !function.starts_with("std::"))
            lines += "\n" + function;
    }
    return lines;
}

}  // namespace client
