#pragma once

// Each feature of the server adds its commands. The order is that of AllCommands().
namespace server {

class Commands;

void AddAccounts(Commands& commands);
void AddNewClub(Commands& commands);
void AddMatches(Commands& commands);
void AddBotMatches(Commands& commands);
void AddBotMessages(Commands& commands);
void AddLeague(Commands& commands);
void AddLadder(Commands& commands);
void AddChampionship(Commands& commands);
void AddChampionsLeague(Commands& commands);
void AddWorldTour(Commands& commands);
void AddTournaments(Commands& commands);
void AddMarathons(Commands& commands);
void AddBuildings(Commands& commands);
void AddSponsorPacks(Commands& commands);
void AddSquad(Commands& commands);
void AddTraining(Commands& commands);
void AddClubProfile(Commands& commands);
void AddShop(Commands& commands);
void AddGifts(Commands& commands);
void AddTutorial(Commands& commands);
void AddQuests(Commands& commands);
void AddDebug(Commands& commands);

}  // namespace server
