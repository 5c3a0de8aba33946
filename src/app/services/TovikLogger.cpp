/*
 * Stands between the log and its former sink: lines pass at once when telling is on, and are
 * otherwise held until an exception releases them. The destructor gives the log back to the former
 * sink.
 */
#include "app/services/TovikLogger.h"

namespace client {

TovikLogger::TovikLogger()
    : _default(SetLogSink([this](LogLevel level, std::string_view text) { Write(level, text); })) {}

TovikLogger::~TovikLogger() {
    SetLogSink(_default);
    Reports = std::shared_ptr<ReportsSdk>();
}

void TovikLogger::Write(LogLevel level, std::string_view text) {
    const bool isTold = LogToConsoleEnabled || IsVerbose;
    if (isTold) _default(level, text);

    FixedSizeQueue<Line> lines(0);
    {
        const std::lock_guard lock(_mutex);  // Any thread may write.
        _messages.Enqueue({level, std::string(text), isTold});
        if (level != LogLevel::Exception) return;
        // The lines are taken out under the lock but written after it, so slow sinks do not hold
        // up other threads. Those already told are not repeated.
        lines = _messages;
        _messages.Clear();
    }
    const std::shared_ptr<ReportsSdk> reports = Reports;
    for (const Line& line : lines) {
        if (!line.isTold) _default(line.level, line.text);
        const std::string_view kind = line.level == LogLevel::Exception ? "EXCEPTION" : Name(line.level);
        if (reports) reports->Log("[" + std::string(kind) + "] " + line.text);
    }
    if (reports) reports->Report(std::string(text));
}

}  // namespace client
