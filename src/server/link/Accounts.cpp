#include "server/Commands.h"
#include "server/Features.h"

// Log-in, the profile, and what concerns the account itself.
namespace server {

namespace {
common::PingResponse Ping(Request& request, const common::Timestamp& client) {
    common::PingResponse answer;
    *answer.mutable_clienttimestamp() = client;
    answer.mutable_servertimestamp()->set_value(request.now);
    return answer;
}

// The first squad is handed over when the club is named: by its lack the client knows that it must ask for the name.
template <class Question>
vamra::Profile GetProfile(Request& request, const Question&) {
    vamra::Profile profile = request.club.profile();
    if (!request.club.squad().named()) profile.mutable_detailed_profile()->clear_kickers();
    return profile;
}

void AcceptTermsOfUse(Request& request, const BoolValue& accepted) {
    request.details.set_terms_of_use_accepted(accepted.value());
}

// There is nothing to earn by it here, and nobody who buys advertisements.
void NoteSocialLogin(Request&, const Empty&) {}
void NoteAdvertisement(Request& request, const StringValue&) {
    request.club.mutable_profile()->mutable_login_notifications()->set_apps_flyer_confirm(true);
}

void FoundAccount(Request& request) {
    request.details.set_last_active_date(request.now);
    request.details.mutable_marathons_info();
    request.details.mutable_referral_indo();
}

void Greet(Request& request) {
    vamra::LoginNotifications& news = *request.club.mutable_profile()->mutable_login_notifications();
    news.set_server_timestamp(request.now);
    news.mutable_promo_notification();
    request.details.set_last_active_date(request.now);
}
}  // namespace

void AddAccounts(Commands& commands) {
    commands.On("ping", Ping);
    commands.On("get_profile", GetProfile<Empty>);
    commands.On("create_profile", GetProfile<vamra::AccountRequest>);
    commands.On("link_account", GetProfile<vamra::AccountRequest>);
    commands.On("facebook_login", NoteSocialLogin);
    commands.On("apps_flyer_ads", NoteAdvertisement);
    commands.On("accept_terms_of_use", AcceptTermsOfUse);
    commands.ForNewClub(FoundAccount);
    commands.AtLogin(Greet);
}

}  // namespace server
