#pragma once

#include "match/LastMatchInfo.h"

// All that the match flow asks of the rest of the game, beside teams and windows.
namespace client::surroundings {

inline constexpr auto MAIN_SCENE = "Main";
inline constexpr auto VIEWER_SCENE = "Viewer 3D";

void LoadMainScene();
void ShowWaiting(bool show);
void KeepScreenAwake();
void ShowFailure();  // Its button starts the game anew.

bool IsTutorialOver();  // Also while a help runs: its matches are ordinary ones.
int League();
void FillPlaceInCompetition(LastMatchInfo& info);
void TellCompetitions(const LastMatchInfo& info);  // Of a match that the server has finished.
void TakeSponsorPacks(LastMatchInfo& info);        // And names the one that was won.

}  // namespace client::surroundings
