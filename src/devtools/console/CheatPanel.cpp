#include "devtools/console/CheatPanel.h"

#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/services/TovikLogger.h"
#include "app/text/LocaleString.h"
#include "base/LogObserver.h"
#include "base/Utf8.h"
#include "devtools/console/Commands.h"
#include "devtools/overlays/DebugStatsGUI.h"
#include "model/Permissions.h"
#include "platform/scene/Layers.h"
#include "platform/storage/Preferences.h"

#include <vamra.pb.h>

namespace client {

namespace {
constexpr size_t LOG_MESSAGE_SIZE = 500;
constexpr size_t MOST_LINES = 1000;  // Each is laid out with every new one.

std::string ToColoredString(LogLevel type) {
    if (type < LogLevel::Warning) return "Log";
    return Format("<color={0}><b>{1}</b></color>", type == LogLevel::Warning ? "yellow" : "red", Name(type));
}

void MoveWithPointer(RectTransform& place, const PointerEventData& data) {
    place.SetPosition(place.Position() + vec3(data.delta, 0));
}

std::set<ServerCmd> OpenRequests() {
    std::set<ServerCmd> open;
    for (const auto& [name, command] : Names(ServerCmd{}))
        if (Game::ServerEventSystem().IsLocked(command)) open.insert(command);
    return open;
}

Task HideLater(Weak<Object> object, float seconds) {
    co_await RealSeconds(seconds);
    object->SetActive(false);
}

// The handle that opens the console, and counts what went wrong.
class CheatPanelHolder : public Component, public PointerClickHandler, public PointerDownHandler, public DragHandler {
public:
    void Describe(Description& d) override {
        d.FIELDS(_cheatPanel, _panel, _idText, _warningLbl, _errorLbl, _assertsLbl);
    }
    void Awake() override { _cheatPanel->OnLogMessageReceived.Add(this, &CheatPanelHolder::OnLogMessageReceived); }

    void Update() override {
        const Input& input = GetWorld().Shared<Input>();
        if (input.WentDown(Key::ESCAPE)) _panel->SetActive(false);
        if (input.WentDown(Key('`'))) Show();
    }

    void OnPointerDown(PointerEventData&) override { _isDragged = false; }
    void OnPointerClick(PointerEventData&) override {
        if (!_isDragged) _panel->IsActive() ? _panel->SetActive(false) : Show();
    }
    void OnDrag(PointerEventData& data) override {
        _isDragged = true;
        _cheatPanel->OnDrag(data);
    }

private:
    void Show() {
        _panel->SetActive(true);
        _cheatPanel->SelectCommandPrompt();
        ShowID();
    }

    void ShowID() {
        _idText->SetText(Game::DetailedProfile() ? ToText(Game::DetailedProfile()->profile_id()) : "not logined");
    }
    void OnLogMessageReceived(int warnings, int errors, int asserts) {
        _warningLbl->SetText(ToText(warnings));
        _errorLbl->SetText(ToText(errors));
        _assertsLbl->SetText(ToText(asserts));
    }

    Weak<CheatPanel> _cheatPanel;
    Weak<Object> _panel;
    Weak<Text> _idText, _warningLbl, _errorLbl, _assertsLbl;
    bool _isDragged = false;
};

const Components<CheatPanel, CheatPanelHolder> registeredCheatPanelHolder;
}  // namespace

std::string LogEntry::ToString() const {
    const std::string message = "\nCondition: " + Message + "\nStacktrace: " + Stacktrace.ToString();
    const std::string shown(FirstCharacters(message, LOG_MESSAGE_SIZE));
    std::string text = ToColoredString(LogType);
    for (const std::string_view line : Split(shown, '\n')) text += Literal(std::string(line)) + "\n";
    return text + "---------";
}

// Waits for the answer to one request of a command.
class CheatPanel::Question : public Target {
public:
    void OnAnswer(const std::shared_ptr<protocol::Record>& answer) {
        Game::ServerEventSystem().Remove(this);
        if (onAnswer) onAnswer(answer.get());
    }
    void OnRefusal(const SFSProtocolResponse& refusal) {
        Game::ServerEventSystem().Remove(this);
        if (Game::Preloader) Game::Preloader->Hide();
        Game::CheatPanel->PrintMessage("Refused: " + Literal(refusal.Message));
        Game::CheatPanel->ShowStatus(*Game::CheatPanel->_statusImageFail);
    }
    std::function<void(protocol::Record*)> onAnswer;
};

CheatPanel::~CheatPanel() {
    if (_console.HasCommand("?")) SetLogObserver({});  // A template's has never woken.
}

void CheatPanel::Describe(Description& d) {
    d.FIELDS(_statusImageShowTime, _cheatPanel, _commandPrompt, _statusImageOk, _statusImageFail, _debugStatsGUI,
             _consoleText, _consoleScroll, _consoleLogContent, &CheatPanel::Activate, &CheatPanel::EnterCommand,
             &CheatPanel::OnHistoryClick);
}

void CheatPanel::Awake() {
    Game::CheatPanel = this;
    GetObject().SetActive(false);
    if (int layer = 0; FindLayer("PopupWindow", layer)) SetLayerWithChildren(GetObject(), layer);
    RegisterAllCommands(_console);
    OnCheatsAllowed.Add(this, &CheatPanel::OnPermission);
    _commandPrompt->OnValueChanged.Do(this, [this](const std::string& text) {
        if (text.ends_with('`')) _commandPrompt->SetText(text.substr(0, text.size() - 1));
    });

    SetLogObserver([this](LogLevel level, std::string_view text) {
        if (!TovikLogger::LogToConsoleEnabled) return;
        LogEntry entry{std::max(level, LogLevel::Info), std::string(text), StackTrace::Here()};
        const std::lock_guard lock(_arrivedMutex);
        _arrived.push_back(std::move(entry));
    });
    GetWorld().At(World::Step::INPUT, [panel = Weak(this)] {
        if (panel) panel->TakeArrivedEntries();
    });
}

void CheatPanel::OnPermission(bool mayCheat) {
    if (mayCheat) return GetObject().SetActive(true);
    Game::Preferences().Remove("PvpOppHome");
    Game::CheatPanel = nullptr;
    GetObject().Destroy();
}

void CheatPanel::Update() {
    if (!_cheatPanel->IsActive()) return;
    if (std::exchange(_scrollsDown, false))
        _consoleScroll->SetNormalizedPosition(Axis::VERTICAL, 0);  // Laid out by now.
    const Input& input = GetWorld().Shared<Input>();
    const bool enters = input.WentDown(Key::RETURN) || input.WentDown(Key::KEYPAD_ENTER);
    if (!enters && !input.WentDown(Key::UP)) return;
    SelectCommandPrompt();
    enters ? EnterCommand() : OnHistoryClick();
}

void CheatPanel::OnDrag(PointerEventData& data) { MoveWithPointer(_cheatPanel->Parent()->transform, data); }

void CheatPanel::EnterCommand() {
    const std::string typed = _commandPrompt->GetText();
    if (typed.empty() || !ActivateCommand(typed)) return;
    std::erase(_previousCommands, typed);
    _previousCommandIndex = _previousCommands.size();
    _previousCommands.push_back(typed);
}

void CheatPanel::OnHistoryClick() {
    if (_previousCommands.empty()) return;
    _commandPrompt->SetText(_previousCommands[_previousCommandIndex]);
    _previousCommandIndex -= _previousCommandIndex > 0;
}

bool CheatPanel::ActivateCommand(std::string command) {
    const std::string prompt = " " + _commandPrompt->GetText();
    for (size_t at = 0; (at = command.find("[a]", at)) != command.npos; at += prompt.size())
        command.replace(at, 3, prompt);
    const std::set<ServerCmd> askedBefore = OpenRequests();
    const std::string reply = _console.ExecuteCommand(command);
    for (const ServerCmd request : OpenRequests())
        if (!askedBefore.contains(request) && !Game::ServerEventSystem().HasErrorListeners(request)) Await(request, {});
    PrintMessage(reply);
    return ValidateMessage(reply);
}

bool CheatPanel::ValidateMessage(const std::string& reply) {
    const bool succeeded = reply != TovikConsole::MsgUnknownCommand && reply != TovikConsole::MsgArgParsingError;
    if (succeeded) _commandPrompt->SetText("");
    ShowStatus(succeeded ? *_statusImageOk : *_statusImageFail);
    return succeeded;
}

void CheatPanel::ShowStatus(Object& image) {
    for (Object* status : {_statusImageOk.Get(), _statusImageFail.Get()}) {
        GetWorld().tasks.StopAll(status);
        status->SetActive(status == &image);
    }
    GetWorld().tasks.Start(&image, HideLater(&image, _statusImageShowTime));
}

void CheatPanel::PrintMessage(const std::string& message) {
    Log(LogLevel::Info, message);
    if (!_showAllLogs) PrintMessageToConsole(message);
}

void CheatPanel::PrintMessageToConsole(const std::string& message) {
    if (_consoleLogContent->Children().size() >= MOST_LINES) _consoleLogContent->Children().front()->Destroy();
    Object& line = _consoleText->GetObject().CloneInto(*_consoleLogContent);
    line.Get<Text>()->SetText(message);
    line.SetActive(true);
    _scrollsDown = true;
}

void CheatPanel::Request(ServerCmd command, const protocol::Record& data,
                         std::function<void(protocol::Record*)> onAnswer) {
    if (Game::ServerEventSystem().Request(command, data)) Await(command, std::move(onAnswer));
}

void CheatPanel::Await(ServerCmd command, std::function<void(protocol::Record*)> onAnswer) {
    Question& question = *(_questions[command] = std::make_shared<Question>());
    question.onAnswer = std::move(onAnswer);
    Game::ServerEventSystem().Add(command, &question, &Question::OnAnswer, ServerEventPriority::Default,
                                  &Question::OnRefusal);
}

void CheatPanel::TakeArrivedEntries() {
    std::vector<LogEntry> arrived;
    {
        const std::lock_guard lock(_arrivedMutex);
        arrived.swap(_arrived);
    }
    for (LogEntry& entry : arrived) LogMessageReceived(std::move(entry));
}

void CheatPanel::LogMessageReceived(LogEntry entry) {
    const LogLevel type = entry.LogType;
    if (_showAllLogs && std::ranges::count(_types, type)) PrintMessageToConsole(entry.ToString());
    _logs.Enqueue(std::move(entry));
    if (type < LogLevel::Warning) return;
    ++(type == LogLevel::Warning ? _warningsCount : type == LogLevel::Error ? _errorsCount : _assertsCount);
    CallLogMessageReceivedAction();
}

void CheatPanel::CallLogMessageReceivedAction() {
    OnLogMessageReceived.Raise(_warningsCount, _errorsCount, _assertsCount);
}

void CheatPanel::ClearCounters() {
    _warningsCount = _errorsCount = _assertsCount = 0;
    CallLogMessageReceivedAction();
}

void CheatPanel::ClearConsole() {
    while (!_consoleLogContent->Children().empty()) _consoleLogContent->Children().back()->Destroy();
}

void CheatPanel::ShowConsoleLogs(bool show, std::vector<LogLevel> types) {
    _types = std::move(types);
    _showAllLogs = show;
    if (!show) return;
    ClearConsole();
    for (const LogEntry& entry : _logs)
        if (std::ranges::count(_types, entry.LogType)) PrintMessageToConsole(entry.ToString());
}

}  // namespace client
