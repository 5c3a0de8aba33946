#pragma once

#include "model/quests/Quest.h"
#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Slider.h"

namespace client {

class RewardBox;
class TovikUIButton;
class TovikUIText;
class UIButtonStyle;

// One quest: its button leads to where it is done, and then collects the reward.
class TaskRow : public Component {
public:
    void Describe(Description& d) override;

    void Initialize(std::shared_ptr<Quest> quest, bool isNew);
    void UpdateQuestState(size_t place);  // New rows fade in one after the other, by their place in the list.
    void SetNew(bool isNew);

    const std::shared_ptr<Quest>& GetQuest() const { return _quest; }
    bool ComesBefore(const TaskRow& other) const;  // What is done, what is new, the higher priority, the lower id.
    bool IsLeaving() const { return _hiding.Get(); }

    Event<> OnGone;  // It was collected and has shrunk to nothing.

private:
    void UpdateProgress(float value);
    void StartProgressTween(float from, float to);
    void OnButtonClick();
    void ShowTween(size_t place);
    void HideTween();

    Weak<TovikUIText> _headerLabel, _descriptionLabel, _progressLabel, _buttonText;
    Weak<Slider> _progress;
    Weak<Graphic> _progressFill;
    Weak<Object> _newIcon, _doneMark;
    Weak<Image> _questImage;
    Weak<TovikUIButton> _button;
    Weak<UIButtonStyle> _buttonStyle;
    Weak<RewardBox> _rewardBox;
    Weak<CanvasGroup> _canvasGroup;
    float _scaleTweenDuration = .25f, _progressTweenDuration = 1, _alphaTweenDuration = .35f;

    std::shared_ptr<Quest> _quest;
    bool _isNew = false, _hasAppeared = true;
    TweenId _progressTween, _hiding;
};

}  // namespace client
