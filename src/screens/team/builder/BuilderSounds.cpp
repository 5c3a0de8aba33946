#include "screens/team/builder/BuilderSounds.h"

#include "app/EventManager.h"
#include "ui/sound/SoundManager.h"

namespace client {

void BuilderButtonsSoundData::Describe(Description& d) {
    d("_autoButtonSound", AutoButtonSound)("_cancelButtonSound", CancelButtonSound);
    d("_saveButtonSound", SaveButtonSound)("_startMatchButtonSound", StartMatchButtonSound);
}

namespace {

// Lets lifting, dropping and refusing be heard. A refusal is not followed by the sound of the way back.
class BuilderSoundManager : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_doubleClickSound, _avatarReturnedSound, _fieldDropOrSwapSound, _rolesDropOrSwapSound,
                 _avatarDragBeginSound, _avatarDropFailSound);
    }
    void OnEnable() override {
        using enum InGameEvent;
        EventManager::AddEventListener(
            {PlayerPlacedByDoubleClick, PlayerRemovedByDoubleClick, PlayerFailedToBePlacedOnFieldByDrag,
             PlayerFailedToBePlacedOnFieldByDoubleClick, PlayerMovedBackToPlayerCell, PlayerPlacedOrSwappedOnField,
             PlayerPlacedOrSwappedOnRoles, PlayerAvatarDragBegin},
            this, &BuilderSoundManager::OnBuilderEvent);
    }
    void OnDisable() override { EventManager::RemoveEventListeners(this); }

private:
    void OnBuilderEvent(const CallEventArgs& args) { PlaySound(SoundOf(args.Event), &GetObject()); }

    ResourceNames SoundOf(InGameEvent event) {
        using enum InGameEvent;
        const bool afterRefusal = std::exchange(_lastFieldDropFailed, event == PlayerFailedToBePlacedOnFieldByDrag);
        switch (event) {
            case PlayerPlacedByDoubleClick:
            case PlayerRemovedByDoubleClick:
                return _doubleClickSound;
            case PlayerMovedBackToPlayerCell:
                return afterRefusal ? ResourceNames::NoSound : _avatarReturnedSound;
            case PlayerPlacedOrSwappedOnField:
                return afterRefusal ? ResourceNames::NoSound : _fieldDropOrSwapSound;
            case PlayerPlacedOrSwappedOnRoles:
                return _rolesDropOrSwapSound;
            case PlayerAvatarDragBegin:
                return _avatarDragBeginSound;
            default:
                return _avatarDropFailSound;
        }
    }

    ResourceNames _doubleClickSound{}, _avatarReturnedSound{}, _fieldDropOrSwapSound{}, _rolesDropOrSwapSound{};
    ResourceNames _avatarDragBeginSound{}, _avatarDropFailSound{};
    bool _lastFieldDropFailed = false;
};

const Components<BuilderSoundManager, BuilderButtonsSoundData> registeredBuilderButtonsSoundData;

}  // namespace
}  // namespace client
