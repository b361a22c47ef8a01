#pragma once

#include "core/serial/JsonAbstractionSerializer.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/experience/ExperienceDto.h"
#include "meta/quests/QuestData.h"
#include "meta/skills/SkillsDto.h"

namespace net {

// Answers the requests of the tutorial's battle server, which runs in the client's process. Responds at once and
// without network, always with the same account, which earns no experience.
class TutorialAuthServiceSender final : public meta::IAuthServiceSender {
 public:
  TutorialAuthServiceSender(const meta::IQuestDataRepository& questDataRepository,
                            const items::ITutorialEquipmentDataRepository& tutorialEquipmentDataRepository,
                            const core::TypeResolver& typeResolver);

  // These functions are only for clients.
  bool IsLoggedIn() const override { return _loggedIn; }
  void ResetLogin() override;
  const std::string& GetLastToken() const override { return _lastToken; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return engine::UtcTime::Max(); }
  // Makes a new account id for each login.
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest loginRequest) override;
  engine::Task<> LoginAsSessionServer(std::string sessionServerKey) override;

 protected:
  // Only accepts the reports of a battle server; throws for other requests.
  void Enqueue(meta::HttpCall call) override;

 private:
  void GetResponse(const meta::IAbstractHttpRequest& request, meta::BaseHttpResponse& response) const;
  meta::QuestDataPtr GetTutorialQuest() const;

  const meta::IQuestDataRepository& _questDataRepository;
  const items::ITutorialEquipmentDataRepository& _tutorialEquipmentDataRepository;
  const core::JsonAbstractionSerializer _jsonAbstractionSerializer;
  const meta::ExperienceDto _experienceDto{.Level = 1, .NextLevelExperienceGoal = 50};
  const meta::SkillsDto _skillsDto;
  bool _loggedIn = false;
  std::string _lastToken;
};

}  // namespace net
