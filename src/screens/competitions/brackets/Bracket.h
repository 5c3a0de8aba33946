#pragma once

#include "model/MatchType.h"
#include "model/competitions/TournamentSchedule.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/cards/RewardBox.h"

namespace client {

class TournamentOpponentInfoBox;
class TournamentOpponentPair;
class TournamentTwoPair;
class UIColorStyle;
class WindowButton;

std::string StageAlias(int stage);  // The key of its name.

// The head of one column: the stage's name, its prize and how the user fared in it.
class TournamentStageItem : public Component {
public:
    void Describe(Description& d) override;

    void Init(int stage, MatchType type);
    RewardBox& Reward() const { return *_reward; }
    void UpdateInfo(int playerLastStage);

private:
    void UpdateRewardedStatus(bool rewarded);

    Weak<TovikUIText> _stageName;
    Weak<UIColorStyle> _progressStyle, _stageNameStyle;
    Weak<CanvasGroup> _rewardCanvasGroup;
    Weak<RewardBox> _reward;
    Weak<Object> _rewardCollectedObj;
    float _collectedRewardAlpha = .5f;
    MatchType _matchType = MatchType::None;
    int _currentStage = 0;
};

// A knock-out from its first round on the left to the final on the right. It keeps nothing of the pairs, which end
// with their bracket's next reset.
class TournamentBracket : public Component {
public:
    void Describe(Description& d) override;

    void Init(MatchType type, int stagesCount);
    int StagesCount() const { return static_cast<int>(_stageItems.size()); }
    TournamentStageItem& Stage(int stage) const { return *_stageItems.at(static_cast<size_t>(stage)); }
    void UpdateInfo(const TournamentParticipantPair* finalPair, int playerLastStage);  // No pair: an empty bracket.

private:
    void Build(int stagesCount);
    void ShowLeadingTo(const TournamentParticipantPair* pair, size_t place);

    Weak<Object> _heads, _columns;
    Weak<TournamentOpponentPair> _finalPair;
    std::vector<Weak<TournamentStageItem>> _stageItems;
    std::vector<Weak<TournamentTwoPair>> _twoPairs;  // Those at 2n + 1 and 2n + 2 lead to that at n.
    MatchType _matchType = MatchType::None;
};

// The side panel of a tournament or the world tour: the next opponent, or a word about where things stand.
class TournamentStatePanel : public Component {
public:
    void Describe(Description& d) override;

    void ShowOpponent(const ClientTournamentParticipant& opponent, int stage);
    void ShowResult(TournamentPlayerStatus status);
    void ShowWaiting(const char* alias, const std::string& time, bool spins);
    void ShowNote(const char* alias, const std::string& value = {});  // Below any of them; each takes it away.
    TovikUIText& ShowButton(const char* alias, bool enabled = true, bool isGreen = true);

private:
    void ShowVictory(bool won);

    Weak<TournamentOpponentInfoBox> _opponentInfo;
    Weak<Object> _stateContent, _spinner, _victory, _victoryTint;
    Weak<TovikUIText> _stateText, _stateTimer, _note;
    Weak<WindowButton> _stateBtn;
};

}  // namespace client
