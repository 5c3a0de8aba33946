#pragma once

#include "base/Describe.h"

#include <vector>

namespace tables {

// The file has these as numbers.
enum TutorBgType { TutorBgUnknown, TutorBgGirl, TutorBgInfoMessage };
enum TutorMessagePos { TutorMessageUnknown, TutorMessageTop, TutorMessageBottom };
enum HighLightElementType { HighLightNone, HighLightShadow, HighLightWithoutShadow };
enum ButtonsTutorial { ButtonsTutorialBlue, ButtonsTutorialGreen };
enum GirlAnimationState { GirlIdle, GirlTalk, GirlHello, GirlFixHair };

// One step: what it shows, which object on the screen it points at, and what completes it.
struct TutorStateInfo {
    std::string Id;
    int BgType = TutorBgUnknown;
    std::string Alias, TutorialElementTag;
    int MessagePosition = TutorMessageUnknown;
    float ArrowOffset = 0, ArrowRotationAngle = 0;
    bool ShowArrow = false;
    int HighLightElementType = HighLightNone;
    int HighLightStyle = ButtonsTutorialBlue;
    bool ClickInAnyPlace = false, IsBgVisible = false, CompleteThisChain = false, ShowHand = false;
    std::string StateCompleteServerEvent, CallMethodWhenEnd, CallMethodWhenStart;
    std::vector<std::string> SelectUIElemetsTag;  // Spelled so in the file.
    bool SaveTutorObjState = false;               // What it shows stays until the next state shows its own.
    std::string SendLogToServer;
    int GirlAnimationTrigger = GirlIdle;
    bool HideMessageArrow = false;

    void Describe(auto& d) {
        d("Id", Id)("BgType", BgType)("Alias", Alias)("TutorialElementTag", TutorialElementTag);
        d("MessagePosition", MessagePosition)("ArrowOffset", ArrowOffset)("ArrowRotationAngle", ArrowRotationAngle);
        d("ShowArrow", ShowArrow)("HighLightElementType", HighLightElementType);
        d("HighLightStyle", HighLightStyle)("ClickInAnyPlace", ClickInAnyPlace)("IsBgVisible", IsBgVisible);
        d("CompleteThisChain", CompleteThisChain)("ShowHand", ShowHand);
        d("StateCompleteServerEvent", StateCompleteServerEvent)("CallMethodWhenEnd", CallMethodWhenEnd);
        d("CallMethodWhenStart", CallMethodWhenStart)("SelectUIElemetsTag", SelectUIElemetsTag);
        d("SaveTutorObjState", SaveTutorObjState)("SendLogToServer", SendLogToServer);
        d("GirlAnimationTrigger", GirlAnimationTrigger)("HideMessageArrow", HideMessageArrow);
    }
};

struct TutorChain {
    std::string Name, OnChainRestorMethod;
    std::vector<TutorStateInfo> _states;

    void Describe(auto& d) { d("Name", Name)("OnChainRestorMethod", OnChainRestorMethod)("_states", _states); }
};

// The steps of the tutorial as written; how far the user has come is the controller's business.
struct TutorData {
    std::vector<TutorChain> _tutorialChains;  // In the order in which they are played.
    std::vector<TutorChain> _helpsChains;     // Each started on its own when its feature is first met.

    void Describe(auto& d) { d("_tutorialChains", _tutorialChains)("_helpsChains", _helpsChains); }
};

}  // namespace tables
