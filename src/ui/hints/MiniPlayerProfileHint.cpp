#include "ui/hints/MiniPlayerProfileHint.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "base/Utf8.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "platform/animation/Animator.h"
#include "platform/ui/Slider.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCell.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/FlagItem.h"

namespace client {

namespace {
// A line about what happened to him in the match.
class MiniProfileEventRow : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_text, _separator); }

    bool Init(const PlayerCell& cell) {  // Whether it is shown.
        const bool shown = Fill(cell);
        _separator->SetActive(true);
        GetObject().SetActive(shown);
        return shown;
    }
    void DisableSeparator() { _separator->SetActive(false); }

protected:
    virtual bool Fill(const PlayerCell& cell) = 0;
    static bool Mirror(const Weak<Object>& mark, const Weak<Object>& icon) {
        icon->SetActive(mark && mark->IsActive());
        return icon->IsActive();
    }

    Weak<TovikUIText> _text;

private:
    Weak<Object> _separator;
};

class MiniProfileCardRow : public MiniProfileEventRow {
public:
    void Describe(Description& d) override {
        MiniProfileEventRow::Describe(d);
        d.FIELDS(_yellowCard, _redCard, _yellowRedCard);
    }

private:
    bool Fill(const PlayerCell& cell) override {
        const PlayerCellData& marks = cell.Data();
        const bool yellow = Mirror(marks.YellowCardObj, _yellowCard), red = Mirror(marks.RedCardObj, _redCard);
        const bool both = Mirror(marks.RedYellowCardObj, _yellowRedCard);
        _text->SetAlias(yellow ? "yellow_card" : red ? "red_card" : "yellow_red_card");
        return yellow || red || both;
    }

    Weak<Object> _yellowCard, _redCard, _yellowRedCard;
};

class MiniProfileInjuryRow : public MiniProfileEventRow {
public:
    void Describe(Description& d) override {
        MiniProfileEventRow::Describe(d);
        d.FIELDS(_lightIcon, _heavyIcon, _textStyle, _time);
    }

private:
    bool Fill(const PlayerCell& cell) override {
        const bool light = Mirror(cell.Data().LightInjuryObj, _lightIcon);
        const bool heavy = Mirror(cell.Data().HeavyInjuryObj, _heavyIcon);
        _text->SetAlias(light ? "light_injury_text" : "hard_injury_text");
        _textStyle->UpdateStyle(light ? 1 : 2);
        const auto seconds = static_cast<int64_t>(cell.Player()->InjuryTime());
        seconds > 0 ? ShowTime(*_time, seconds) : _time->SetText("");
        return light || heavy;
    }

    Weak<Object> _lightIcon, _heavyIcon;
    Weak<UIColorStyle> _textStyle;
    Weak<TovikUIText> _time;
};

class MiniProfileSubstituteRow : public MiniProfileEventRow {
public:
    void Describe(Description& d) override {
        MiniProfileEventRow::Describe(d);
        d.FIELDS(_substIn, _substOut);
    }

private:
    bool Fill(const PlayerCell& cell) override {
        const bool in = Mirror(cell.Data().SubstInObj, _substIn), out = Mirror(cell.Data().SubstOutObj, _substOut);
        _text->SetAlias(in ? "sub_in" : "sub_out");
        return in || out;
    }

    Weak<Object> _substIn, _substOut;
};

class MiniPlayerProfileHint : public HintOf<MiniProfileHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_flag, _position, _combination, _levelItem, _number, _playerName, _rarityName, _rarityStyle,
                 _talentItem, _skillNames, _skillValues, _perks, _eventRows, _staminaSlider, _staminaStyles,
                 _staminaValue, _staminaGo);
    }
    void Close() override {
        UpdateCellStyle();
        BaseHint::Close();
    }
    void BeforePush() override { UpdateCellStyle(); }

private:
    void Fill(const MiniProfileHintData& data) override {
        if (!data.PlayerCell || !data.PlayerCell->Player()) return StayEmpty("the hint has no footballer");
        _playerCell = data.PlayerCell;
        _glowStatus = _playerCell->CurrentGlowStatus();
        if (const auto animator = _playerCell->Data().HintAnimator) animator->SetEnabled(false);

        const Player& player = *_playerCell->Player();
        ShowPerson(player);
        ShowSkills(player);
        _perks->UpdatePerks(player, true);
        bool isFirst = true;
        for (const auto& row : _eventRows)
            if (row->Init(*_playerCell) && std::exchange(isFirst, false)) row->DisableSeparator();
        ShowStamina(player, data.BuilderType);
    }
    void ShowPerson(const Player& player) {
        _flag->SetFlagID(player.CountryId());
        _position->SetPosition(player.Position());
        _combination->SetPosition(player.CombinationPosition());
        _levelItem->SetPlayer(player);
        _levelItem->SetBest11Mark(_playerCell->Data().LevelItem->Best11Mark());
        _number->SetText(Format("#{0}", player.Number()));
        _playerName->SetText(Literal(UpperCase(player.FirstName())) + "\n" + Literal(UpperCase(player.LastName())));
        ShowRarity(*_rarityName, *_rarityStyle, player.RarityId());
        _talentItem->SetTalent(player.Talent());
    }
    void ShowSkills(const Player& player) {
        const auto skills = GetSkillsForPosition(player.Position());
        for (size_t i = 0; i < skills.size(); ++i) {
            const int total = player.GetSkill(skills[i]), extra = player.GetExtraSkill(skills[i]);
            _skillNames.at(i)->SetAlias(base::ToText(skills[i]));
            _skillValues.at(i)->SetText(extra < 1 ? ToText(total)
                                                  : Format("{0} <color=#CA930FFF>+{1}</color>", total - extra, extra));
        }
    }
    void ShowStamina(const Player& player, BuilderType builder) {
        using enum BuilderType;
        _staminaGo->SetActive(builder == BeforeMatch || builder == HalfTime || builder == ChampionshipBeforeMatch ||
                              builder == ChampionsLeagueBeforeMatch);
        _staminaSlider->SetValue(static_cast<float>(player.Stamina()));
        _staminaValue->Format(static_cast<int>(player.Stamina() * 100));
        for (const auto& style : _staminaStyles) style->UpdateStyle(GetStaminaStyleIndex(player.Stamina()));
    }
    void UpdateCellStyle() {
        const auto cell = std::exchange(_playerCell, nullptr);
        if (!cell) return;
        cell->SetStyle(_glowStatus);
        if (const auto animator = cell->Data().HintAnimator) animator->SetEnabled(true);
    }

    Weak<FlagItem> _flag;
    Weak<PositionItem> _position, _combination;
    Weak<PlayerLevelItem> _levelItem;
    Weak<TovikUIText> _number, _playerName, _rarityName, _staminaValue;
    Weak<UIColorStyle> _rarityStyle;
    Weak<TalentItem> _talentItem;
    std::vector<Weak<TovikUIText>> _skillNames, _skillValues;
    Weak<PerksItem> _perks;
    std::vector<Weak<MiniProfileEventRow>> _eventRows;
    Weak<Slider> _staminaSlider;
    std::vector<Weak<UIColorStyle>> _staminaStyles;  // Of bar, value and name.
    Weak<Object> _staminaGo;

    Weak<PlayerCell> _playerCell;
    PlayerStatusGlowColor _glowStatus = PlayerStatusGlowColor::Off;
};

const Components<MiniProfileCardRow, MiniProfileInjuryRow, MiniProfileSubstituteRow, MiniPlayerProfileHint,
                 MiniProfileHintCreator>
    registeredMiniProfileHintCreator;
}  // namespace

void MiniProfileHintCreator::OnPointerClick(PointerEventData&) {
    Data.PlayerCell = Get<PlayerCell>();
    Show(Data);
}

}  // namespace client
