#pragma once

#include "model/competitions/DivisionManagers.h"
#include "screens/competitions/LiveScreen.h"

namespace client {

class Cup3DWithCamera;
class OpponentInfoItem;
class RewardBox;
class TovikUIText;
class WindowButton;

// What the screens of championship and champions league share: the side panel with the cup, which shows the start, the
// next opponent or the finish, and the one button whose meaning follows the division's state.
class DivisionScreen : public LiveScreen {
public:
    void Describe(Description& d) override;

protected:
    virtual DivisionManager& Manager() const = 0;
    virtual bool HasNextMatch() const = 0;
    virtual void ShowTour(TovikUIText& label) const = 0;
    virtual bool ShowFinish(TovikUIText& info, RewardBox& rewards) const = 0;  // Whether he has won.
    virtual void TakePart() = 0;
    virtual void StartMatch() = 0;
    virtual bool IsOpen() const { return true; }

    void OnTimerTick() override;

    Weak<TovikUIText> _title, _divisionName;
    Weak<Cup3DWithCamera> _cup3D;

private:
    void ShowStartInfo(const IDivision& division);
    void ShowOpponentInfo(const IDivision& division);
    void ShowFinishInfo(const IDivision& division);
    void ShowTimer(const char* alias, bool counts);
    void ShowButton(const char* alias, bool isGreen, bool enabled);
    void OnButtonClick();
    void OnInfoClick();

    Weak<Object> _startInfo, _opponentInfo, _finishInfo, _opponentWait, _victory;
    Weak<TovikUIText> _timerTxt, _dateTxt, _tourInfo, _topValue, _infoTxt, _waitForEnd;
    Weak<OpponentInfoItem> _opponent;
    Weak<RewardBox> _rewards;
    Weak<WindowButton> _button;
    std::string _rulesTitle, _rulesText;
};

}  // namespace client
