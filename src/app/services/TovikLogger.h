#pragma once

#include "app/services/Platform.h"
#include "base/FixedSizeQueue.h"
#include "base/Log.h"

#include <atomic>
#include <mutex>
#include <string>

namespace client {

// The log on a player's machine. It is silent until something goes wrong: then it tells the last lines that led to the
// exception, and the exception. Testers see every line at once. A service for reports gets the same with each
// exception.
class TovikLogger {
public:
    TovikLogger();  // Takes the log over from its present sink, which from now on gets what is told.
    ~TovikLogger();

    // Either will do: the permission that each log-in brings, or the option with which the game was started.
    static inline std::atomic<bool> LogToConsoleEnabled = false, IsVerbose = false;

    static inline std::atomic<std::shared_ptr<ReportsSdk>> Reports;  // Once it is ready.

private:
    void Write(LogLevel level, std::string_view text);

    struct Line {
        LogLevel level;
        std::string text;
        bool isTold;
    };
    std::mutex _mutex;
    FixedSizeQueue<Line> _messages{50};  // Since the last exception.
    LogSink _default;
};

}  // namespace client
