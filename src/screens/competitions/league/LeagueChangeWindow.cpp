#include "app/Game.h"
#include "app/text/Localization.h"
#include "match/Match.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/competitions/ChampionsLeagueDivision.h"
#include "model/competitions/ChampionshipDivision.h"
#include "platform/space/ModelView.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/cups/Cup3D.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {
namespace {

// A cup that rises into the light or sinks into its place, then the words below it.
class CupChangeWindow : public AnimationWindow {
public:
    void Describe(Description& d) override {
        AnimationWindow::Describe(d);
        d.FIELDS(_cup3D, _light, _words, _upSound, _downSound);
    }

protected:
    void Present(bool up, const Color& color) {
        RectTransform& cup = _cup3D->Transform();
        _light->GetObject().SetActive(up);
        _light->SetColor(color);
        _words->SetAlpha(0);
        cup.SetAnchoredPosition({0, up ? -200 : 160});
        cup.SetLocalScale(vec3(up ? .2f : 1.15f));
        PlaySound(up ? _upSound : _downSound);

        Tween& show = NewSequence();
        show.Append(MoveYTo(cup, 0, .7).By(up ? Ease::OUT_CUBIC : Ease::OUT_BOUNCE));
        show.Join(ScaleTo(cup, vec3(1), .7).By(up ? Ease::OUT_BACK : Ease::OUT_QUAD));
        if (up)
            show.Call([this] {
                _light->Burst();
                _light->Confetti();
            });
        show.Append(FadeTo(*_words, 1, .4));
    }

    Weak<Cup3DWithCamera> _cup3D;

private:
    Weak<RewardLight> _light;
    Weak<CanvasGroup> _words;
    ResourceNames _upSound = ResourceNames::RewardSound, _downSound = ResourceNames::NoSound;
};

// After a league match that has taken the club up or down. Its button ends the match.
class LeagueChangeWindow : public CupChangeWindow {
public:
    void Describe(Description& d) override {
        CupChangeWindow::Describe(d);
        d.FIELDS(_upInfoText1, _upInfoText2, _downInfoText, _leagueRank, _styles);
    }

    void RightButtonClick() override {
        if (!IsActive()) return;
        CupChangeWindow::RightButtonClick();
        Game::Match().OnCloseLeagueChange();
    }

private:
    using CupChangeWindow::InitWindow;
    void InitWindow() override {
        const int now = CurrentLeague(), before = Game::Match().LastMatchInfo()->MatchStateID;
        const bool up = now > before;
        _cup3D->SetPvPLeagueCup(now);
        _upInfoText1->SetActive(up);
        _upInfoText2->SetActive(up);
        _downInfoText->GetObject().SetActive(now < before);
        _downInfoText->Format(Localization::Get("upper_league_" + ToText(before)).String);
        PopupHeader->SetAlias(up ? "league_up" : "league_down");
        _leagueRank->SetAlias("upper_league_" + ToText(now));
        for (const auto& style : _styles) style->UpdateStyle(now);
        Present(up, _leagueRank->GetColor());
    }

    Weak<Object> _upInfoText1, _upInfoText2;
    Weak<TovikUIText> _downInfoText, _leagueRank;
    std::vector<Weak<UIColorStyle>> _styles;
};

// Arguments: a pointer to the ChampionshipDivision or ChampionsLeagueDivision as it is after the reward, whether it
// went up, the number of the division that was played, and for the champions league its id.
class DivisionChangeAnimationWindow : public CupChangeWindow {
public:
    void Describe(Description& d) override {
        CupChangeWindow::Describe(d);
        d.FIELDS(_outlook);
    }

private:
    template <class Division>
    static const Division* DivisionIn(const WindowArgs& args) {
        const auto* division = args.Find<const Division*>(0);
        return division ? *division : nullptr;
    }

    using CupChangeWindow::InitWindow;
    void InitWindow(const WindowArgs& args) override {
        const bool up = args.Get<bool>(1), wonAll = up && args.Get<int>(2) == 1;
        const auto* league = DivisionIn<ChampionsLeagueDivision>(args);
        _cup3D->Get<ModelView>()->SetMaterial(league && !up ? Material::Grey : Material::Usual);
        if (league) {
            const bool rises = up && !wonAll;
            PopupHeader->SetAlias(wonAll ? "cl_stay_down" : up ? "champ_div_upp" : "cl_out");
            ShowDivision(rises, "cl_number", league->DivisionNumberString());
            ShowOutlook(!rises, wonAll ? "cl_outlook_top" : "cl_outlook_out");
            _cup3D->SetChampionsLeagueCup(rises ? league->DivisionId() : args.Get<int>(3));
        } else if (const auto* championship = DivisionIn<ChampionshipDivision>(args)) {
            PopupHeader->SetAlias(wonAll ? "cl_stay_down" : up ? "champ_div_upp" : "champ_div_down");
            ShowDivision(!wonAll, "champ_division", championship->DivisionNumberString());
            ShowOutlook(wonAll, "champ_outlook_qualified");
            wonAll ? ShowFirstChampionsLeagueCup() : _cup3D->SetChampionshipCup(championship->DivisionId());
        }
        _text->SetColor(NamedColor(up ? "gold" : "soft"));
        Present(up, NamedColor("gold"));
    }

    void ShowDivision(bool shown, const char* alias, const std::string& number) {
        _text->GetObject().SetActive(shown);
        _text->SetAlias(alias);
        _text->Format(number);
    }

    // In place of the division's name, where he has no new one.
    void ShowOutlook(bool shown, const char* alias) {
        _outlook->GetObject().SetActive(shown);
        _outlook->SetAlias(alias);
    }

    void ShowFirstChampionsLeagueCup() {
        for (const auto& division : Game::Parameters().ChampionsLeagueParameters.Divisions)
            if (division.StartDivision == 1) _cup3D->SetChampionsLeagueCup(division.DivisionID);
    }

    Weak<TovikUIText> _outlook;
};

const Components<LeagueChangeWindow, DivisionChangeAnimationWindow> registeredDivisionChange;

}  // namespace
}  // namespace client
