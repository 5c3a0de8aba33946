#include "ui/hints/TextHint.h"

#include "app/text/Localization.h"
#include "model/ResourceTexts.h"
#include "tables/Names.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
class TextHint : public HintOf<TextHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_label);
    }

private:
    void Fill(const TextHintData& data) override {
        if (!data.Text.empty()) return _label->SetText(data.Text);
        _label->SetAlias(data.Alias);
        if (!data.Replacement.empty()) _label->FormatWith(data.Replacement);
    }

    Weak<TovikUIText> _label;
};

// Spells out the position of a badge, and a second one if there is any.
class PlayerPositionHintCreator : public TextHintCreator {
public:
    void Describe(Description& d) override {
        TextHintCreator::Describe(d);
        d("_positionItem", _positionItem).Optional("_combinationItem", _combinationItem);
    }
    void OnPointerClick(PointerEventData& data) override {
        Data.Text = NameOf(*_positionItem);
        if (_combinationItem && _combinationItem->Position() != engine::Positions::UNDEFINED)
            Data.Text += " \\ " + NameOf(*_combinationItem);
        TextHintCreator::OnPointerClick(data);
    }

private:
    static std::string NameOf(const PositionItem& badge) {
        return Localization::Get("hint_" + base::ToText(badge.Position())).String;
    }

    Weak<PositionItem> _positionItem, _combinationItem;
};

const Components<TextHint, TextHintCreator, PlayerPositionHintCreator, ResourceHintCreator>
    registeredResourceHintCreator;
}  // namespace

void TextHintData::Describe(Description& d) {
    HintData::Describe(d);
    d.FIELDS(Alias, Replacement, Text);
}

void ResourceHintCreator::Describe(Description& d) {
    TextHintCreator::Describe(d);
    d.FIELDS(_resourceType);
}

// Only now: a creator may wake before the tables are read.
void ResourceHintCreator::OnPointerClick(PointerEventData& data) {
    if (_resourceType != vamra::UNDEFINED_RESOURCE_TYPE) {
        const auto values = ToHintAliasReplacement(_resourceType);
        Data.Alias = ToHintAlias(_resourceType);
        Data.Replacement.assign(values.begin(), values.end());
    }
    TextHintCreator::OnPointerClick(data);
}

}  // namespace client
