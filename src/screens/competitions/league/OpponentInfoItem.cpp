#include "screens/competitions/league/OpponentInfoItem.h"

#include "app/text/LocaleString.h"
#include "ui/cards/ShirtItem.h"
#include "ui/cards/StrategyLabels.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"

#include <team.pb.h>

namespace client {

static const Registered<OpponentInfoItem> registeredOpponentInfoItem("OpponentInfoItem");

void OpponentInfoItem::Describe(Description& d) {
    d.FIELDS(_teamName, _allianceName, _teamFlag, _shirtItem, _strategy);
}

void OpponentInfoItem::Init(const vamra::OpponentShortInfo& info) {
    _teamName->SetText(Literal(info.team_name()));
    _teamFlag->SetFlagID(info.country_id());
    info.alliance_id() != 0 ? _allianceName->SetText(Literal(info.alliance_title()))
                            : _allianceName->SetAlias("no_union");
    _shirtItem->UpdateShirt(info.tshirt());
    info.has_strategy() ? _strategy->Show(info.short_formation(), info.strategy()) : _strategy->ShowUnknown();
}

}  // namespace client
