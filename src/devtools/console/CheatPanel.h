#pragma once

#include "app/connection/ServerEventSystem.h"
#include "base/FixedSizeQueue.h"
#include "base/Log.h"
#include "devtools/console/StackTrace.h"
#include "devtools/console/TovikConsole.h"
#include "devtools/overlays/DebugStatsGUI.h"
#include "platform/ui/InputField.h"
#include "platform/ui/ScrollRect.h"

#include <mutex>

namespace client {

struct LogEntry {
    LogLevel LogType;
    std::string Message;
    StackTrace Stacktrace;

    std::string ToString() const;  // Coloured, cut to its first characters, and with a rule below.
};

// The developer console: a prompt, the replies, and on request the log. It outlives re-initialisations, shows itself
// to testers, and ends with the first profile that is none.
class CheatPanel : public Component, public DragHandler {
public:
    ~CheatPanel() override;
    void Describe(Description& d) override;  // Handlers: Activate(text), EnterCommand, OnHistoryClick.
    void Awake() override;
    void Update() override;
    void OnDrag(PointerEventData& data) override;

    const TovikConsole& Console() const { return _console; }
    bool ActivateCommand(std::string command);  // "[a]" stands for the prompt's text. False for a failure.
    void PrintMessage(const std::string& message);
    void SelectCommandPrompt() { _commandPrompt->Focus(); }
    InputField& CommandPrompt() const { return *_commandPrompt; }
    DebugStatsGUI& Stats() const { return *_debugStatsGUI; }

    bool ShowsLogs() const { return _showAllLogs; }
    void ShowConsoleLogs(bool show, std::vector<LogLevel> types);
    void ClearCounters();
    Event<int, int, int> OnLogMessageReceived;  // Warnings, errors, exceptions.

    // The refusal of whatever a command asks for is printed, and does not restart the game.
    void Request(ServerCmd command, const protocol::Record& data, std::function<void(protocol::Record*)> onAnswer = {});

private:
    class Question;
    void Await(ServerCmd command, std::function<void(protocol::Record*)> onAnswer);
    void OnPermission(bool mayCheat);
    void Activate(std::string command) { ActivateCommand(std::move(command)); }
    void EnterCommand();
    void OnHistoryClick();
    void PrintMessageToConsole(const std::string& message);
    void ClearConsole();
    bool ValidateMessage(const std::string& reply);
    void ShowStatus(Object& image);
    void TakeArrivedEntries();
    void LogMessageReceived(LogEntry entry);
    void CallLogMessageReceivedAction();

    float _statusImageShowTime = 1;
    Weak<Object> _cheatPanel, _statusImageOk, _statusImageFail, _consoleLogContent;
    Weak<InputField> _commandPrompt;
    Weak<Text> _consoleText;
    Weak<ScrollRect> _consoleScroll;
    Weak<DebugStatsGUI> _debugStatsGUI;

    TovikConsole _console;
    std::vector<std::string> _previousCommands;
    size_t _previousCommandIndex = 0;
    std::map<ServerCmd, std::shared_ptr<Question>> _questions;

    static constexpr size_t LOG_HISTORY_LIMIT = 300;
    FixedSizeQueue<LogEntry> _logs{LOG_HISTORY_LIMIT};
    std::vector<LogLevel> _types;
    bool _showAllLogs = false, _scrollsDown = false;
    int _warningsCount = 0, _errorsCount = 0, _assertsCount = 0;
    std::mutex _arrivedMutex;  // Any thread may log.
    std::vector<LogEntry> _arrived;
};

}  // namespace client
