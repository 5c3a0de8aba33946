#pragma once

#include <string>
#include <vector>

namespace client {

// Who called whom at one moment. Taking it is cheap; the names are read from the program when they are asked for.
class StackTrace {
public:
    static StackTrace Here();

    // A function a line, the innermost first, from the one that wrote to the log on. The standard library's are left
    // out.
    std::string ToString() const;

private:
    std::vector<void*> _callers;
};

}  // namespace client
