#include "screens/competitions/brackets/Bracket.h"

#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/competitions/Flows.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Template.h"
#include "ui/cards/ShirtItem.h"
#include "ui/hints/TextHint.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"

#include <tournament.pb.h>

namespace client {

std::string StageAlias(int stage) { return "tour_stage_" + std::to_string(stage); }

// One side of a match.
class TournamentOpponentItem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_shirt, _teamName, _score, _openPlace, _nameBgStyle, _nameTextStyle, _scoreTextStyle);
    }

    void UpdateInfo(const ClientTournamentParticipant& side, bool winner, bool matchFinished,
                    TournamentPlayerStatus status) {
        const bool known = side.TeamInfo != nullptr, isPlayer = known && side.IsPlayer();
        _shirt->GetObject().SetActive(known);
        _openPlace->SetActive(!known && !matchFinished);
        _score->GetObject().SetActive(matchFinished);
        const std::string score = side.GetScoreString();
        _score->SetText(score);
        // Long names need all the room that the score leaves.
        RectTransform& name = _teamName->Transform();
        name.SetOffsets(name.OffsetMin(), {!matchFinished ? -8 : score.size() > 2 ? -60 : -38, name.OffsetMax().y});
        const PlayerTeam& own = Game::State().Team();  // He may have changed name or kit since the draw.
        if (known) _shirt->UpdateShirt(isPlayer ? own.GetTshirt() : side.TeamInfo->tshirt());
        _teamName->SetText(known ? Literal(isPlayer ? own.Name : side.TeamInfo->display_name())
                                 : std::string(matchFinished ? "-" : ""));

        const bool lost = matchFinished && !winner;
        _nameBgStyle->SetCurStyleName(!known                                  ? "Open"
                                      : !isPlayer                             ? (lost ? "Out" : "Other")
                                      : lost                                  ? "Defeat"
                                      : status == TournamentPlayerStatus::Win ? "Champion"
                                      : matchFinished                         ? "Passed"
                                                                              : "Next");
        for (const auto& style : {_nameTextStyle, _scoreTextStyle})
            style->SetCurStyleName(isPlayer || winner ? "Bright" : lost ? "Out" : "Usual");
    }

private:
    Weak<BaseShirtItem> _shirt;
    Weak<TovikUIText> _teamName, _score;
    Weak<Object> _openPlace;
    Weak<UIColorStyle> _nameBgStyle, _nameTextStyle, _scoreTextStyle;
};

// One match. In the champions league a click tells when it will be played.
class TournamentOpponentPair : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_opponentItem1, _opponentItem2, _hintCreator); }

    void UpdateInfo(const TournamentParticipantPair* known, MatchType type) {
        const TournamentParticipantPair open, &pair = known ? *known : open;
        const TournamentPlayerStatus status = GetTournamentPlayerStatus(type);
        const bool finished = pair.MatchState == vamra::FINISHED;
        const ClientTournamentParticipant* winner = finished ? pair.GetWinnerParticipant() : nullptr;
        _opponentItem1->UpdateInfo(pair.Opponent1, winner == &pair.Opponent1, finished, status);
        _opponentItem2->UpdateInfo(pair.Opponent2, winner == &pair.Opponent2, finished, status);
        _hintCreator->HintEnabled = type == MatchType::PvEChampionsLeague && pair.StartTime > GetTovikTimeMs();
        _hintCreator->Data.Replacement = {FormatDate(LocalDate(pair.StartTime), "dd.MM.yyyy\nHH:mm")};
    }

private:
    Weak<TournamentOpponentItem> _opponentItem1, _opponentItem2;
    Weak<TextHintCreator> _hintCreator;
};

// Two matches of one stage, and the lines that lead their winners on.
class TournamentTwoPair : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_first, _second, _lineCenter, _lineFirst1, _lineFirst2, _lineSecond1, _lineSecond2);
    }

    void SetPairHeight(float height) {
        for (const auto& pair : {_first, _second}) pair->Transform().SetSize(Axis::VERTICAL, height);
    }
    void UpdateInfo(const TournamentParticipantPair* first, const TournamentParticipantPair* second, MatchType type) {
        _first->UpdateInfo(first, type);
        _second->UpdateInfo(second, type);
        const LinesColors a = SetLinesColor(first, type, *_lineFirst1, *_lineFirst2);
        const LinesColors b = SetLinesColor(second, type, *_lineSecond1, *_lineSecond2);
        _lineCenter->UpdateStyle(b == YourVictory || b == YourProgress || a == NotActive ? b : a);
    }

private:
    enum LinesColors { BaseStyle, YourVictory, YourProgress, NotActive };

    static LinesColors SetLinesColor(const TournamentParticipantPair* pair, MatchType type, UIColorStyle& line1,
                                     UIColorStyle& line2) {
        const LinesColors color = LinesColorOf(pair, type);
        line1.UpdateStyle(color);
        line2.UpdateStyle(color);
        return color;
    }
    static LinesColors LinesColorOf(const TournamentParticipantPair* pair, MatchType type) {
        if (!pair || pair->MatchState != vamra::FINISHED) return NotActive;
        const ClientTournamentParticipant* winner = pair->GetWinnerParticipant();
        if (!winner || !winner->IsPlayer()) return BaseStyle;
        return GetTournamentPlayerStatus(type) == TournamentPlayerStatus::Win ? YourVictory : YourProgress;
    }

    Weak<TournamentOpponentPair> _first, _second;
    Weak<UIColorStyle> _lineFirst1, _lineFirst2, _lineSecond1, _lineSecond2, _lineCenter;
};

// The user's next opponent.
class TournamentOpponentInfoBox : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_shirt, _stage, _teamName, _topPro); }

    void Init(const ClientTournamentParticipant& participant, int stage) {
        _stage->SetAlias(StageAlias(stage));
        _shirt->UpdateShirt(participant.TeamInfo->tshirt());
        _teamName->SetText(Literal(participant.TeamInfo->display_name()));
        _topPro->Format(participant.TopTournament11());
    }

private:
    Weak<BaseShirtItem> _shirt;
    Weak<TovikUIText> _stage, _teamName, _topPro;
};

namespace {
constexpr int MOST_STAGES = 5;
constexpr float ROOMY_PAIR = 116, TIGHT_PAIR = 78, TIGHT_STEP = 86;

const Components<TournamentOpponentItem, TournamentOpponentPair, TournamentTwoPair, TournamentOpponentInfoBox,
                 TournamentStageItem, TournamentBracket, TournamentStatePanel>
    registeredStatePanel;
}  // namespace

void TournamentStageItem::Describe(Description& d) {
    d.FIELDS(_stageName, _progressStyle, _stageNameStyle, _reward, _rewardCanvasGroup, _rewardCollectedObj);
}

void TournamentStageItem::Init(int stage, MatchType type) {
    _currentStage = stage;
    _matchType = type;
    _stageName->SetAlias(StageAlias(stage));
    _reward->Init(std::vector<tables::ResourcesParameter>(), RewardBox::Packs::Hidden);
}

void TournamentStageItem::UpdateInfo(int playerLastStage) {
    enum ProgressColor { Current, Done, Win, Defeat, Empty };
    const TournamentPlayerStatus status = GetTournamentPlayerStatus(_matchType);
    const ProgressColor color = status == TournamentPlayerStatus::Win    ? Win
                                : _currentStage < playerLastStage        ? Empty
                                : _currentStage > playerLastStage        ? Done
                                : status == TournamentPlayerStatus::Lose ? Defeat
                                                                         : Current;
    _progressStyle->UpdateStyle(color);
    _stageNameStyle->UpdateStyle(color);
    UpdateRewardedStatus(GetTournamentStageRewarded(_currentStage, _matchType));
}

void TournamentStageItem::UpdateRewardedStatus(bool rewarded) {
    _rewardCanvasGroup->SetAlpha(rewarded ? _collectedRewardAlpha : 1);
    _rewardCollectedObj->SetActive(rewarded && _reward->Count() > 0);
}

void TournamentBracket::Describe(Description& d) { d.FIELDS(_heads, _columns); }

void TournamentBracket::Init(MatchType type, int stagesCount) {
    _matchType = type;
    stagesCount = std::clamp(stagesCount, 0, MOST_STAGES);
    if (stagesCount != StagesCount()) Build(stagesCount);
    for (int stage = 0; stage < stagesCount; ++stage) Stage(stage).Init(stage, type);
}

void TournamentBracket::Build(int stagesCount) {
    for (const auto& parent : {_heads, _columns})
        while (!parent->Children().empty()) parent->Children().back()->Destroy();
    _stageItems.clear();
    _twoPairs.clear();
    if (stagesCount == 0) return;

    const float width = 1.f / static_cast<float>(stagesCount);
    for (int stage = 0; stage < stagesCount; ++stage) {
        const float right = 1 - static_cast<float>(stage) * width, left = right - width;
        Object& head = ContentTemplates().Make("TournamentStageItem", *_heads);
        head.transform.SetAnchors({left, 0}, {right, 1});
        _stageItems.emplace_back(head.Get<TournamentStageItem>());
        if (stage == 0) {
            _finalPair = ContentTemplates().Make("TournamentOpponentPair", *_columns).Get<TournamentOpponentPair>();
            _finalPair->Transform().SetAnchors({left, .5f}, {right, .5f});
        }
        const int groups = (1 << stage) / 2;
        for (int i = 0; i < groups; ++i) {
            Object& group = ContentTemplates().Make("TournamentTwoPair", *_columns);
            const float height = 1.f / static_cast<float>(groups), top = 1 - static_cast<float>(i) * height;
            group.transform.SetAnchors({left, top - height}, {right, top});
            _twoPairs.emplace_back(group.Get<TournamentTwoPair>())->SetPairHeight(groups > 2 ? TIGHT_PAIR : ROOMY_PAIR);
        }
    }
    // As high as its view, unless the first round needs more.
    RectTransform& columns = _columns->transform;
    const float needed = TIGHT_STEP * static_cast<float>(1 << (stagesCount - 1));
    columns.SetSizeDelta({0, std::max(0.f, needed - columns.Parent()->Size().y)});
    columns.SetAnchoredPosition(vec2(0));
}

void TournamentBracket::UpdateInfo(const TournamentParticipantPair* finalPair, int playerLastStage) {
    if (_stageItems.empty()) return;
    _finalPair->UpdateInfo(finalPair, _matchType);
    ShowLeadingTo(finalPair, 0);
    for (const auto& stage : _stageItems) stage->UpdateInfo(playerLastStage);
}

void TournamentBracket::ShowLeadingTo(const TournamentParticipantPair* pair, size_t place) {
    if (place >= _twoPairs.size()) return;
    const TournamentParticipantPair *first = pair ? pair->First : nullptr, *second = pair ? pair->Second : nullptr;
    _twoPairs[place]->UpdateInfo(first, second, _matchType);
    ShowLeadingTo(first, 2 * place + 1);
    ShowLeadingTo(second, 2 * place + 2);
}

void TournamentStatePanel::Describe(Description& d) {
    d.FIELDS(_opponentInfo, _victoryTint, _stateContent, _stateText, _stateTimer, _spinner, _victory, _note, _stateBtn);
}

void TournamentStatePanel::ShowOpponent(const ClientTournamentParticipant& opponent, int stage) {
    _opponentInfo->GetObject().SetActive(true);
    for (Object* other : {_stateContent.Get(), &_note->GetObject()}) other->SetActive(false);
    ShowVictory(false);
    _opponentInfo->Init(opponent, stage);
}

void TournamentStatePanel::ShowVictory(bool won) {
    _victory->SetActive(won);
    _victoryTint->SetActive(won);
}

void TournamentStatePanel::ShowResult(TournamentPlayerStatus status) {
    const bool won = status == TournamentPlayerStatus::Win;
    ShowWaiting(won ? "you_win" : "you_lose", {}, false);
    _stateText->SetColor(*GameColorPalette::GetColor(won ? "gold" : "dangerLight"));
    ShowVictory(won);
    ShowButton(won ? "continue" : "leave", true, won);
}

void TournamentStatePanel::ShowWaiting(const char* alias, const std::string& time, bool spins) {
    _stateContent->SetActive(true);
    for (Object* other : {&_opponentInfo->GetObject(), &_note->GetObject()}) other->SetActive(false);
    if (spins || !time.empty()) ShowVictory(false);
    _stateText->SetAlias(alias);
    _stateText->SetColor(Color());
    _stateTimer->GetObject().SetActive(!time.empty());
    _stateTimer->SetText(time);
    _spinner->SetActive(spins);
}

void TournamentStatePanel::ShowNote(const char* alias, const std::string& value) {
    _note->GetObject().SetActive(true);
    _note->SetAlias(alias);
    if (!value.empty()) _note->Format(value);
}

TovikUIText& TournamentStatePanel::ShowButton(const char* alias, bool enabled, bool isGreen) {
    _stateBtn->SetButtonType(isGreen ? WindowButtonType::Green : WindowButtonType::Blue);
    _stateBtn->SetButtonEnabled(enabled);
    _stateBtn->Label()->SetAlias(alias);
    return *_stateBtn->Label();
}

}  // namespace client
