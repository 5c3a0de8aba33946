#include "matchui/TeamBadge.h"

#include "app/text/LocaleString.h"
#include "model/squad/BaseTeam.h"
#include "ui/cards/ShirtItem.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"

namespace client {

static const Registered<TeamBadge> registeredTeamBadge("TeamBadge");

void TeamBadge::Describe(Description& d) { d.FIELDS(_teamName, _flag, _shirt); }

void TeamBadge::Show(const BaseTeam& team) {
    _teamName->SetText(Literal(team.Name));
    _flag->SetFlagID(team.CountryID);
    _shirt->UpdateShirt(team.GetTshirt());
}

}  // namespace client
