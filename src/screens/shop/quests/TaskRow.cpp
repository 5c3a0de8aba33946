#include "screens/shop/quests/TaskRow.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "base/Random.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/quests/QuestsManager.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "ui/cards/RewardBox.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StateStyles.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsUtils.h"

namespace client {
namespace {
const Registered<TaskRow> registeredTaskRow("TaskRow");

// A handful of copies scatter and then fly to the HUD's picture of the same resource, or else to the club's plate.
void FlyToHud(const Image& icon) {
    auto* hud = dynamic_cast<Component*>(Game::WindowsManager().HUD.Get());
    Object* bar = hud ? hud->GetObject().Find("topBar") : nullptr;
    if (!bar || !bar->Find("teamInfo/level")) return;
    const RectTransform* goal = &bar->Find("teamInfo/level")->transform;
    for (const Image* image : GetAllInChildren<Image>(*bar))
        if (image->GetSprite() == icon.GetSprite()) goal = &image->Transform();
    const vec3 from = hud->Transform().ToLocal(icon.Transform().Position()),
               to = hud->Transform().ToLocal(goal->Position());
    for (int i = 0; i < 6; ++i) {
        Image& copy = hud->GetObject().AddChild("flying").Add<Image>();
        copy.SetSprite(icon.GetSprite());
        copy.SetTakesHits(false);
        RectTransform& place = copy.Transform();
        place.SetSizeDelta(vec2(56));
        place.SetLocalPosition(from);
        const TweenId flight = StartTween(copy, Tween().OnComplete([&copy] { copy.GetObject().Destroy(); }));
        flight->Append(MoveLocalTo(place, from + vec3(RandomNumber(-90, 90), RandomNumber(-70, 70), 0), .2 + .05 * i));
        flight->Append(MoveLocalTo(place, to, .4).By(Ease::IN_CUBIC));
    }
}
}  // namespace

void TaskRow::Describe(Description& d) {
    d.FIELDS(_headerLabel, _descriptionLabel, _progressLabel, _progress, _progressFill, _newIcon, _doneMark,
             _questImage, _button, _buttonText, _buttonStyle, _rewardBox, _canvasGroup, _scaleTweenDuration,
             _progressTweenDuration, _alphaTweenDuration, &TaskRow::OnButtonClick);
}

void TaskRow::Initialize(std::shared_ptr<Quest> quest, bool isNew) {
    _quest = std::move(quest);
    GetObject().name = "quest" + ToText(_quest->Id());
    _headerLabel->SetAlias(_quest->Name());
    _descriptionLabel->SetAlias(_quest->Description());
    if (const std::vector<FormatValue> values = _quest->TextReplacement(); !values.empty())
        for (const auto& label : {_headerLabel, _descriptionLabel}) label->FormatWith({values.begin(), values.end()});
    _questImage->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::QuestImages, _quest->IconName()));
    if (_quest->Id() == TutorialController::TASK_ROW_ID && !IsTutorialComplete())
        _button->GetObject().tag = TutorialController::QUEST_COLLECT_BTN_TAG;
    SetNew(isNew);
    _hasAppeared = !isNew;
}

void TaskRow::SetNew(bool isNew) {
    _isNew = isNew;
    _newIcon->SetActive(isNew);
}

void TaskRow::UpdateQuestState(size_t place) {
    const bool done = _quest->Completed();
    _rewardBox->Init(_quest->Reward());
    _buttonText->SetAlias(done ? "get_reward" : "quest_go_to_destination");
    _buttonStyle->UpdateStyle(Styles::All().Button(done ? "Primary" : "Blue"));
    _progressFill->SetColor(NamedColor(done ? "accent" : "infoLight"));
    _doneMark->SetActive(done);
    _progress->SetRange(0, static_cast<float>(_quest->TotalProgress()));

    const int64_t now = done ? _quest->TotalProgress() : _quest->CurrentProgress();
    const int64_t before = std::exchange(QuestsManager::PrevQuestsData[_quest->Id()], now);
    if (_progressTween && (done || now != before)) _progressTween->Stop();
    if (!done && now != before)
        StartProgressTween(static_cast<float>(before), static_cast<float>(now));
    else if (!_progressTween)
        UpdateProgress(static_cast<float>(now));
    if (!std::exchange(_hasAppeared, true)) ShowTween(place);
}

void TaskRow::StartProgressTween(float from, float to) {
    UpdateProgress(from);
    const auto show = [this](float value) { UpdateProgress(value); };
    _progressTween = StartTween(*this, Change(from, to, _progressTweenDuration, show));
}

void TaskRow::ShowTween(size_t place) {
    constexpr size_t ROWS_IN_VIEW = 6;
    const double delay = .06 * static_cast<double>(std::min(place, ROWS_IN_VIEW));
    _canvasGroup->SetAlpha(0);
    StartTween(*this, FadeTo(*_canvasGroup, 1, _alphaTweenDuration).Delay(delay));
}

void TaskRow::UpdateProgress(float value) {
    _progress->SetValue(value);
    if (_quest->Completed()) return _progressLabel->SetAlias("completed");
    _progressLabel->SetText(
        Format("{0} / {1}", ToStringNumber(static_cast<int64_t>(value)), ToStringNumber(_quest->TotalProgress())));
}

bool TaskRow::ComesBefore(const TaskRow& other) const {
    const auto rank = [](const TaskRow& row) {
        return std::tuple(!row._quest->Completed(), !row._isNew, -row._quest->Priority(), row._quest->Id());
    };
    return rank(*this) < rank(other);
}

void TaskRow::OnButtonClick() {
    if (!_quest->Completed()) return WindowsUtils::GoToTarget(_quest->TargetType());
    if (!Game::State().Quests().CollectQuestReward(*_quest)) return;
    PlaySound(ResourceNames::CollectMoneySound);
    _rewardBox->ForEach([](RewardItem& item) { FlyToHud(item.Icon()); });
    HideTween();
}

void TaskRow::HideTween() {
    StopTweens(*this);
    _canvasGroup->SetBlocksHits(false);
    const auto shrink = [this](float height) { Get<LayoutElement>()->SetPreferred({-1, height}); };
    _hiding = StartTween(*this, Tween().OnComplete([this] {
        _hiding = nullptr;
        GetObject().SetActive(false);
        OnGone.Raise();
    }));
    _hiding->Append(FadeTo(*_canvasGroup, 0, _alphaTweenDuration));
    _hiding->Append(Change(Transform().Size().y, 0.f, _scaleTweenDuration, shrink));
}

}  // namespace client
