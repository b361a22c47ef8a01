/*
 * Makes login tokens locally and fills the responses to a battle server's reports from data in
 * memory. Enqueue lets the call create its response object, GetResponse fills it according to the
 * relative URL, and the callback runs before Enqueue returns. The logins don't pass through
 * Enqueue; they return tasks that are already complete. Both kinds of login write the same token
 * field, so GetLastToken gives the token of the later one.
 */
#include "net/api/TutorialAuthServiceSender.h"

#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/log/ReadableName.h"
#include "meta/account/Account.h"
#include "meta/api/GameSessionApi.h"
#include "meta/quests/QuestFactory.h"
#include "meta/skills/SkillUtils.h"
#include "net/session/TutorialConstants.h"

namespace net {

using core::JwtPayloadUtils::CreateTokenWithSuffix;

static const engine::Logger kLog = engine::Logger::Get("TutorialAuthServiceSender");

TutorialAuthServiceSender::TutorialAuthServiceSender(
    const meta::IQuestDataRepository& questDataRepository,
    const items::ITutorialEquipmentDataRepository& tutorialEquipmentDataRepository,
    const core::TypeResolver& typeResolver)
    : _questDataRepository(questDataRepository),
      _tutorialEquipmentDataRepository(tutorialEquipmentDataRepository),
      _jsonAbstractionSerializer(typeResolver),
      _skillsDto(meta::SkillUtils::GetDefaultSkillsDto()) {}

// Also drops a token that came from LoginAsSessionServer, because there is only one field for
// both.
void TutorialAuthServiceSender::ResetLogin() {
  _loggedIn = false;
  _lastToken.clear();
}

engine::Task<meta::LoginResponse> TutorialAuthServiceSender::Login(meta::LoginRequest) {
  meta::LoginResponse response;
  response.LoginResult = {.LoggedIdAtUtc = core::DateTimeUtils::UtcNow()};
  response.AccountId = core::UniqueId::New();
  // The account id must be set before this line, which puts it into the token, and the response
  // may be moved only afterwards.
  _lastToken = CreateTokenWithSuffix("TUTORIAL_CLIENT", response.AccountId, _jsonAbstractionSerializer);
  _loggedIn = true;
  engine::TaskSource<meta::LoginResponse> done;
  done.Set(std::move(response));
  return done.GetTask();
}

// Ignores the key and leaves `_loggedIn` as it was: after this call alone, IsLoggedIn is still
// false although there is a token.
engine::Task<> TutorialAuthServiceSender::LoginAsSessionServer(std::string) {
  _lastToken = CreateTokenWithSuffix("TUTORIAL_SERVER", core::UniqueId::Empty, _jsonAbstractionSerializer);
  engine::TaskSource<> done;
  done.Set();
  return done.GetTask();
}

void TutorialAuthServiceSender::Enqueue(meta::HttpCall call) {
  const std::unique_ptr<meta::BaseHttpResponse> response = call.CreateResponse();
  // If this throws for an unsupported request, the callback doesn't run and the exception reaches
  // the sender of the request.
  GetResponse(*call.Request, *response);
  call.Callback(*response);
}

// The URL alone decides the casts, which aren't checked at run time. A new branch must cast to the
// type that the call's CreateResponse makes for that route.
void TutorialAuthServiceSender::GetResponse(const meta::IAbstractHttpRequest& request,
                                            meta::BaseHttpResponse& response) const {
  const std::string_view url = request.GetRelativeUrl();
  if (url == meta::Routes::Auth::kAccountStartedSession) {
    auto& account = static_cast<meta::AccountStartedSessionApi::Response&>(response);
    account.AccountDto.ExperienceDto = _experienceDto;
    account.AccountDto.SkillsDto = meta::SkillUtils::GetOfflineRandomSkills();
    account.AccountDto.Nickname = "Tutorial_Talven";
    account.AccountDto.SessionServerAccountId = "TutorialSessionServerAccountId";
    // Returns the id from the request, so the battle server gets back the account it asked for.
    account.AccountDto.AccountId = static_cast<const meta::AccountStartedSessionApi::Request&>(request).AccountId;
    account.AccountDto.AuthChipTemplateId = meta::Account().GetAuthChipTemplateId();
    account.EquipmentDto = _tutorialEquipmentDataRepository.GetData().CreateDto();
    account.AccountQuests.ActiveQuests.push_back(
        meta::QuestFactory::CreateQuestCompressedInInitialState(*GetTutorialQuest()));
  } else if (url == meta::Routes::Auth::kAccountFinishedSession) {
    // Reports the same experience as at the start of the session, but the default skills instead
    // of the random ones given there.
    static_cast<meta::AccountFinishedSessionApi::Response&>(response).UpdateExperienceResult = {
        .NewExperience = _experienceDto, .NewSkills = _skillsDto};
  } else if (url == meta::Routes::Auth::kAccountConnectedToSession) {
    static_cast<meta::AccountConnectedToSessionApi::Response&>(response).Success = true;
  } else if (url != meta::Routes::Auth::kSessionFinished && url != meta::Routes::Auth::kCheckAccountCanceledSession) {
    throw engine::NotImplemented(engine::ReadableName(typeid(request).name()));
  }
}

// GetResponse dereferences the result without a check, so missing data yields an empty quest with
// the same id instead of null.
meta::QuestDataPtr TutorialAuthServiceSender::GetTutorialQuest() const {
  const core::UniqueId& id = TutorialConstants::TutorialQuestDataId;
  if (meta::QuestDataPtr quest = _questDataRepository.FindData(id)) return quest;
  kLog.Error("Can't find quest data for tutorial (TutorialQuestDataId={TutorialQuestDataId})", id);
  return meta::QuestData::CreateEmpty(id);
}

}  // namespace net
