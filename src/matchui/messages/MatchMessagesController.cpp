#include "matchui/messages/MatchMessagesController.h"

#include "app/text/Localization.h"
#include "platform/animation/Animator.h"
#include "platform/time/Changes.h"
#include "platform/ui/Image.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/SceneHelpers.h"

namespace client {

class MatchMessage : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(&MatchMessage::OnFadeAnimationEnd); }
    virtual bool Knows(int messageId) const = 0;
    virtual void Show(int) { Weak(Get<Animator>())->SetBool("on", true); }
    void Hide() { Weak(Get<Animator>())->SetBool("on", false); }

    Event<MatchMessage&> OnFadeAnimationEndEvent;

private:
    void OnFadeAnimationEnd() { OnFadeAnimationEndEvent.Raise(*this); }
};

namespace {
// A ball with a face and two props, moved by the clip of its name. The pictures lie in content/pictures/emotes.
class Emote : public Component {
public:
    static bool Exists(int id) { return id >= 1 && id <= std::ssize(ANIMATION_NAMES); }

    void Describe(Description& d) override { d("id", _id)("_face", _face)("_first", _first)("_second", _second); }
    void Start() override { Play(_id); }
    void Update() override {
        if (std::exchange(_wasOff, false)) Play(_id);  // The animator begins anew with each activation.
    }
    void OnDisable() override { _wasOff = true; }

    void Play(int id) {
        if (!Exists(_id = id)) return;
        const std::string stem = "emotes/" + ToText(id);
        _face->SetSprite(Sprite::Find(stem + "-face"));
        _first->SetSprite(Sprite::Find(stem + "-first"));
        _second->SetSprite(Sprite::Find(stem + "-second"));
        Animator& animator = *Weak(Get<Animator>());
        for (const char* state : {"Rest", ANIMATION_NAMES[id - 1]}) {
            animator.Play(state);
            animator.Advance(0);
        }
    }

private:
    static constexpr const char* ANIMATION_NAMES[] = {"Cry",      "Yes",   "Cool",           "Dislike", "Scarf",
                                                      "Facepalm", "Sleep", "Devilish smile", "Rad hand"};
    int _id = 0;
    Weak<Image> _face, _first, _second;
    bool _wasOff = false;
};

class SmileMatchMessage : public MatchMessage {
public:
    void Describe(Description& d) override {
        MatchMessage::Describe(d);
        d.FIELDS(_emote);
    }
    bool Knows(int messageId) const override { return Emote::Exists(messageId); }
    void Show(int messageId) override {
        _emote->Play(messageId);
        MatchMessage::Show(messageId);
    }

private:
    Weak<Emote> _emote;
};

class TextMatchMessage : public MatchMessage {
public:
    void Describe(Description& d) override {
        MatchMessage::Describe(d);
        d.FIELDS(_text);
    }
    bool Knows(int messageId) const override { return Localization::Contains(KeyOf(messageId)); }
    void Show(int messageId) override {
        MatchMessage::Show(messageId);
        _text->SetAlias(KeyOf(messageId));
    }

private:
    static std::string KeyOf(int messageId) { return "match_message_" + ToText(messageId); }
    Weak<TovikUIText> _text;
};

const Components<Emote, SmileMatchMessage, TextMatchMessage, MatchMessagesController> registeredMatchMessagesController;
}  // namespace

void MatchMessagesController::Describe(Description& d) {
    d.FIELDS(_textMessage, _smileMessage, _messageActiveTime, _messageTransitionTime);
}

void MatchMessagesController::Awake() {
    for (const auto& message : {_textMessage, _smileMessage})
        message->OnFadeAnimationEndEvent.Add(this, &MatchMessagesController::OnAnimationEnd);
}

void MatchMessagesController::OnDisable() {
    for (const auto& message : std::exchange(_showing, {}))
        if (message) message->GetObject().SetActive(false);
}

void MatchMessagesController::ShowMessage(int messageId) {
    constexpr float GAP = 12;
    const Weak<MatchMessage> message = messageId >= TEXT_MESSAGE_ID_THRESHOLD ? _textMessage : _smileMessage;
    if (!IsEnabled() || !message->Knows(messageId) || std::ranges::count(_showing, message)) return;
    StopTweens(*this);
    float top = 0;
    _showing.push_back(message);
    for (const auto& shown : _showing) {
        shown->Transform().SetAnchoredPosition({0, -top});
        top += shown->Transform().Size().y + GAP;
    }
    message->GetObject().SetActive(true);
    message->Show(messageId);
    StartTask(DeferredAction(_messageActiveTime, [message] { message->Hide(); }));
}

void MatchMessagesController::OnAnimationEnd(MatchMessage& message) {
    message.GetObject().SetActive(false);
    std::erase(_showing, Weak(&message));
    if (!_showing.empty()) StartTween(*this, MoveYTo(_showing.front()->Transform(), 0, _messageTransitionTime));
}

}  // namespace client
