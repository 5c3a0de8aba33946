#pragma once

#include "app/assets/ResourceNames.h"
#include "model/base/Complex.h"
#include "platform/animation/Animator.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/Window.h"

namespace client {

class BuildingPicture;

// Beside the building that the camera has flown to: what it gives now, what its next step brings, and the one button
// that builds, leads to what is required, or finishes at once. Opened with the building's id.
class BuildingWindow : public Window {
public:
    void Describe(Description& d) override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override { Open(args); }
    void Close(bool removeFromStack) override;
    std::optional<WindowArgs> GetOpenParams() override { return WindowArgs::Of(_buildingId); }

    int BuildingId() const { return _buildingId; }
    void ChangeWindow(int buildingId);  // Its content fades out, and comes back as the other building's.

private:
    // A line with a picture before its text. Each can be switched off by itself.
    struct Line {
        Weak<Object> Root;
        Weak<Image> Icon;
        Weak<TovikUIText> Title, Value;

        void Describe(Description& d) { d("Root", Root)("Icon", Icon).Optional("Title", Title)("Value", Value); }
        TovikUIText& Show(SpriteRef icon, const std::string& valueKey, const std::string& titleKey = {}) const;
    };

    Building& GetBuilding() const;
    Complex* GetComplex() const { return dynamic_cast<Complex*>(&GetBuilding()); }
    ComplexPart* NextPart() const;
    Building* RequiredBuilding() const;
    bool IsInProgress() const;

    void InitWindow(int buildingId);
    void OnServerNews();
    void OnTick();
    void OnButtonClick();
    void RequiredBuildingAction(const Building& required);

    void UpdateBuildingInfo();
    void UpdateBonusesInfo();
    void UpdateMedKits();
    void SetBuildingUpgradeInfo();
    void SetComplexUpgradeInfo();
    void SetFirstLevelInfo(const Complex& complex);
    void SetPartInfo(const ComplexPart& part);
    void UpdateComplexProgress();
    void StartConstructionUpdate();
    void UpdateButton();
    void SetBuildRestrictionsButton(const Building& required);
    void SetButton(const std::string& key, std::string_view style, vamra::ResourceType currency = {},
                   int64_t price = 0);

    Weak<CanvasGroup> _body;
    Weak<TovikUIText> _buildingName, _buildingLevel, _description;
    Weak<Object> _closeButton, _bonusesObj, _progressObj, _maxLevelObj, _imageLock, _progressRow;
    std::vector<Line> _bonuses, _gains;  // Two of each: what it gives now, and what the next step adds.
    Weak<TovikUIText> _progressStatus, _progressValues, _upgradeName, _statusInfoText, _buildingTimer, _buttonText,
        _price;
    Weak<Object> _segments;
    Weak<BuildingPicture> _buildingImage, _finishedImage;
    Weak<Animator> _clockAnimator;
    Weak<TovikUIButton> _button;
    Color _builtColor, _inProgressColor, _openColor;
    ResourceNames _conditionSound = ResourceNames::NoSound;

    int _buildingId = -1;
};

}  // namespace client
