#include "app/services/TovikLogger.h"

namespace client {

TovikLogger::TovikLogger()
    : _default(SetLogSink([this](LogLevel level, std::string_view text) { Write(level, text); })) {}

TovikLogger::~TovikLogger() { SetLogSink(_default); }

void TovikLogger::Write(LogLevel level, std::string_view text) {
    if (LogToConsoleEnabled || IsVerbose) return _default(level, text);

    FixedSizeQueue<Line> lines(0);
    {
        const std::lock_guard lock(_mutex);  // Any thread may write.
        _messages.Enqueue({level, std::string(text)});
        if (level != LogLevel::Exception) return;
        lines = _messages;
        _messages.Clear();
    }
    for (const Line& line : lines) _default(line.level, line.text);
}

}  // namespace client
