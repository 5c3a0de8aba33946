#pragma once

#include "app/assets/BundlesManager.h"
#include "app/connection/Connect.h"
#include "app/connection/ServerCmd.h"
#include "model/SFSProfileRoster.h"
#include "platform/scene/Object.h"

namespace platform {
class Slider;
}

namespace client {

struct CallEventArgs;
class DivisionManager;
class TovikUIText;

// The start-up, in the scene "Login": configuration, bundles, server, log-in, profile, and on to the main scene or into
// an unfinished match. Whatever fails or stays silent, it ends in a dialog from which it runs again.
class GameEntry : public Component, public ILoadingProgressListener {
public:
    enum class LoadingStep {
        Start,
        ConnectInit,
        LoadBundles,
        RequestBalancers,
        LoginToServices,
        Connection,
        JoinZone,
        GetProfile,
        WorldTournamentSchedule = 9,
        TermOfUse,
    };

    void Describe(Description& d) override;
    void Start() override { StartAnew(); }

    void SetTotalAndCurrent(int current, int total, int64_t totalSize) override;
    void OnLoadProgress(float downloadedSize) override;

private:
    void StartAnew();
    void StartLoading();
    Task CheckInternet();
    Task Loading();
    Task LoadContent();
    void OnBundlesDownloaded();
    Task LoginToServices();  // GameEntrySignIn.cpp
    Task LogIn();
    Task AcceptTermsOfUse();
    Task Ask(ServerCmd command);
    Task LoadingMain(std::string sceneName);
    void CompleteLoadingStep(LoadingStep step);

    // GameEntryRestore.cpp
    Task Restore();
    Task PrepareDivision(DivisionManager& manager, ServerCmd get);
    void OnTournamentSchedule(const std::shared_ptr<vamra::PvPTournament>& tournament);
    void OnMatchRestore(const std::shared_ptr<vamra::MatchRestore>& restore);

    void ShowRetryDialog(const std::string& textKey);
    void Fail(const std::string& textKey);
    void OnConnectionError() { Fail("login_error"); }
    void OnConnectionLost();
    void OnLoginError(const CallEventArgs& event);
    void OnKeyRefused(int code, const std::string& place);
    void OfferNewClub(const std::string& textKey, const std::string& place);

    Weak<Slider> _progressBar;
    Weak<TovikUIText> _progressBarLabel, _playerIdLabel, _tipsText;
    std::string MainSceneName;

    std::string _sceneName;          // Where it leads: the main scene, unless a match needs another.
    std::vector<std::string> _keys;  // Still to be tried; an empty one founds a club.
    Tasks::Id _checkInternet;
    Connect _connect;
    std::unique_ptr<SFSProfileRoster> _roster;
    double _startTime = 0, _lastStepTime = 0;
};

}  // namespace client
