#include "net/offline/OfflineAccountStorage.h"

#include <algorithm>
#include <filesystem>

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/dto/DtoIds.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/account/PartialWipeUtils.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/QuestNotification.h"
#include "meta/skills/SkillUtils.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineLetterFactory.h"
#include "net/session/TutorialConstants.h"

namespace net {

using core::UniqueId;
using items::CounterType;
using meta::OfflineAccountContextSource;

namespace {

const engine::Logger _logger = engine::Logger::Get("OfflineMetaServer");

core::ConfigVar* _fullOffline;
core::ConfigVar* _loadContextFromFile;
core::ConfigVar* _addLetterFromFile;
core::ConfigVar* _initialLetterCount;
core::ConfigVar* _useOfflineStartEquipment;
core::ConfigVar* _initialAccountLevel;
core::ConfigVar* _nextLevelExp;
core::ConfigVar* _overrideBattleSessionNumber;
core::ConfigVar* _overrideBattleSessionSurvivedCount;
core::ConfigVar* _disableBattleSessionTutorial;

// Of a player who has left the tutorial behind.
constexpr int32_t kSessionsAfterTutorial = 5;

std::string ReadFile(const std::string& path) {
  const std::filesystem::path file = std::filesystem::absolute(path);
  const auto text = engine::ReadText(file.parent_path().string(), file.filename().string());
  if (!text) throw engine::Error("There is no file " + path);
  return *text;
}

// The quest for beginners had the id that is the tutorial's now. Players keep what they have done for it.
void RenameBeginnersQuest(meta::AccountQuests& quests) {
  const UniqueId renamed = *UniqueId::Parse("9de50000-0000-4000-8000-000000000007");
  const auto rename = [&](UniqueId& dataId) {
    if (dataId == TutorialConstants::TutorialQuestDataId) dataId = renamed;
  };
  std::ranges::for_each(quests.AvailableQuestsDataId, rename);
  rename(quests.SpoilerQuestDataId);
  std::ranges::for_each(quests.ActiveQuests, rename, &meta::QuestStateCompressed::DataId);
  for (auto* finished : {&quests.ReadyToGiveRewardQuests, &quests.CompletedQuests})
    std::ranges::for_each(*finished, rename, &meta::ReadyToGiveRewardQuestInfo::QuestDataId);
}

}  // namespace

void OfflineAccountStorage::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_fullOffline,
                         {"offline.full_offline", "false", "Keep the player's account in the file offline.save"});
  vars.RegisterConfigVar(_loadContextFromFile,
                         {"offline.load_context_from_file", "", "Path to file with OfflineAccountContextSource"});
  vars.RegisterConfigVar(_addLetterFromFile,
                         {"offline.add_letter_from_file", "", "Path to file with additional letter"});
  vars.RegisterConfigVar(_initialLetterCount, {"offline.initial_mailbox_letter_count", "0",
                                               "Number of sent messages when initializing mailbox"});
  vars.RegisterConfigVar(_useOfflineStartEquipment, {"offline.use_offline_start_equipment", "false",
                                                     "Use offline start equipment instead of online"});
  vars.RegisterConfigVar(_initialAccountLevel,
                         {"offline.initial_account_level", "1", "Initial account level in offline mode"});
  vars.RegisterConfigVar(_nextLevelExp,
                         {"offline.next_level_exp", "300", "Experience required to next level in offline mode"});
  vars.RegisterConfigVar(_overrideBattleSessionNumber, {"game.session_server.override_battle_session_number", "-1",
                                                        "Override session number reported to session server"});
  vars.RegisterConfigVar(_overrideBattleSessionSurvivedCount,
                         {"game.session_server.override_battle_session_survived_count", "-1",
                          "Override session survived count reported to session server"});
  vars.RegisterConfigVar(_disableBattleSessionTutorial,
                         {"game.session_server.disable_battle_session_tutorial", "false",
                          "Disable overrides of spawn points and exit zones by battle session number"});
}

// --- The file

bool OfflineAccountStorage::LoadSave(const std::string& save, OfflineAccount& account,
                                     const std::optional<UniqueId>& accountId) {
  auto source = _serializer.DeserializeObject<OfflineAccountContextSource>(save);
  if (accountId && accountId != source.AccountDto.AccountId) return false;
  source.AccountDto.Counters.MigrateData();
  RenameBeginnersQuest(source.AccountQuests);
  account.Source = std::move(source);
  _lastSave = save;
  _savedAccountId = account.Source.AccountDto.AccountId;
  return true;
}

bool OfflineAccountStorage::WriteSave(const OfflineAccountContextSource& source) {
  _lastSave = _serializer.SerializeObject(source);
  return engine::ReplaceFile(kOfflineSave, _lastSave);
}

void OfflineAccountStorage::SaveIfRequested(OfflineAccount& account) {
  if (_isSaveRequested && account.Account->GetId() == _savedAccountId) Save(account);
}

void OfflineAccountStorage::SaveAtEnd(OfflineAccount& account) {
  if (account.Account->GetId() != _savedAccountId) return;
  if (engine::ReadText(engine::PersistentFolder(), kOfflineSave) == _lastSave) Save(account);
}

void OfflineAccountStorage::Save(OfflineAccount& account) {
  OfflineAccountContext& context = *account.Context;
  OfflineAccountContextSource& source = account.Source;
  source.AccountDto = context.GetAccountDto();
  source.InventoryDto = context.GetInventoryDto();
  source.EquipmentDto = context.GetEquipmentDto(false);
  source.ShelterItemDto = context.GetShelterDto();
  source.MailboxDto = meta::MailboxManagerUtils::GetMailboxDto(context);
  source.CraftBenchDataList = context.GetCraftBenchesData();
  source.MoveItemsToInventoryAfterSessionIds =
      context.GetMoveItemsToInventoryAfterSessionIds().value_or(std::vector<UniqueId>());
  source.DailyCountersCheckedAtUtc = context.DailyCountersCheckedAtUtc;
  _isSaveRequested = !WriteSave(source);
}

// --- The record of an account

items::ItemPtr OfflineAccountStorage::Load(OfflineAccount& account, const std::optional<UniqueId>& accountId,
                                           OfflineAccount* deleted) {
  bool isKept = _fullOffline->BoolValue() && (!_savedAccountId || _savedAccountId == accountId);
  const auto save = isKept && !deleted ? engine::ReadText(engine::PersistentFolder(), kOfflineSave) : std::nullopt;
  if (save) {
    if (LoadSave(*save, account, accountId)) return nullptr;
    isKept = false;
  }
  const std::string& contextFile = _loadContextFromFile->Value();
  if (!engine::TrimBlanks(contextFile).empty()) {
    if (accountId)
      throw engine::Argument(engine::Format("Incorrect configuration (overrideAccountId={0};loadContextFromFile={1})",
                                            *accountId, contextFile));
    account.Source = _serializer.DeserializeObject<OfflineAccountContextSource>(ReadFile(contextFile));
    account.Source.AccountDto.Counters.MigrateData();
    return nullptr;
  }
  CreateNew(account, accountId ? *accountId : UniqueId::New());
  items::ItemPtr specialSafeStash;
  if (deleted && deleted->Context->PartialWipeRequested) specialSafeStash = DoPartialWipe(*deleted, account);
  if (isKept) {
    _savedAccountId = account.Source.AccountDto.AccountId;
    WriteSave(account.Source);
  }
  return specialSafeStash;
}

void OfflineAccountStorage::AddLetterFromFile(OfflineAccount& account) const {
  if (engine::TrimBlanks(_addLetterFromFile->Value()).empty()) return;
  auto letter = _serializer.DeserializeObject<items::LetterToSendDescription>(ReadFile(_addLetterFromFile->Value()));
  account.Source.MailboxDto.Letters.push_back(items::MailboxUtils::CreateLetter(std::move(letter)));
}

void OfflineAccountStorage::CreateNew(OfflineAccount& account, const UniqueId& accountId) const {
  OfflineAccountContextSource& source = account.Source;
  source.AccountDto = CreateAccountDto(accountId);
  const items::EquipmentData& equipment =
      _useOfflineStartEquipment->BoolValue()
          ? _repositories.GetRepository<items::IOfflineEquipmentDataRepository>()->GetData()
          : _repositories.GetRepository<items::IStartEquipmentDataRepository>()->GetData();
  source.EquipmentDto = meta::EquipmentManagerUtils::GenerateStartEquipmentDto(equipment);
  source.MailboxDto = {
      accountId, OfflineLetterFactory::CreateInitialLetters(_initialLetterCount->IntValue(), account.ItemsManager)};
  const items::InventoryData& inventory =
      _repositories.GetRepository<items::IDefaultInventoryDataRepository>()->GetData();
  source.InventoryDto = {inventory.ItemDto, inventory.ItemsContainerDto};
  items::InventoryDtoUtils::AssignNewItemIds(source.InventoryDto);
}

meta::AccountDto OfflineAccountStorage::CreateAccountDto(const UniqueId& accountId) const {
  meta::AccountDto account;
  if (const int32_t number = _overrideBattleSessionNumber->IntValue(); number >= 1) {
    _logger.Info("Battle session number overridden, BattleSessionsFinishedCount set to {0}", number);
    account.Counters.SetValue(CounterType::SessionNumber, number - 1);
  } else if (_disableBattleSessionTutorial->BoolValue()) {
    _logger.Info("Battle session tutorial disabled, BattleSessionsFinishedCount set ot {0}", kSessionsAfterTutorial);
    account.Counters.SetValue(CounterType::SessionNumber, kSessionsAfterTutorial);
  }
  if (const int32_t count = _overrideBattleSessionSurvivedCount->IntValue(); count >= 1) {
    _logger.Info("Battle session survived count overriden, BattleSessionsSurvivedCount set to {0}", count);
    account.Counters.SetValue(CounterType::SessionSurvivedCount, count);
  }
  account.ExperienceDto = {.Level = _initialAccountLevel->IntValue(),
                           .NextLevelExperienceGoal = _nextLevelExp->IntValue()};
  account.SkillsDto = meta::SkillUtils::GetOfflineRandomSkills();
  account.Nickname = "9yj-6moy";
  const auto& templates = _repositories.GetRepository<items::IItemTemplatesRepository>()->GetAllData();
  const auto chip = std::ranges::find_if(
      templates, [](const auto& row) { return row->template HasComponent<items::AuthenticatorChipComponent>(); });
  if (chip != templates.end()) account.AuthChipTemplateId = (*chip)->Id();
  account.AccountId = accountId;
  return account;
}

items::ItemPtr OfflineAccountStorage::DoPartialWipe(OfflineAccount& deleted, OfflineAccount& account) const {
  OfflineAccountContext& before = *deleted.Context;
  const meta::PartialWipeParameter& wipe = *before.PartialWipeRequested;
  OfflineAccountContextSource& source = account.Source;
  if (!wipe.MessageAfterWipe.IsEmpty()) {
    auto message = std::make_shared<meta::ShowMessageBoxNotification>();
    message->Message = wipe.MessageAfterWipe;
    source.AccountNotifications.AddNotification(meta::Notification::Create(std::move(message), false));
  }
  source.PurchasedSkus = deleted.Source.PurchasedSkus;
  source.MailboxDto.Letters = meta::PartialWipeUtils::ProcessLetters(before.Mailbox());

  const items::EquipmentDto equipment = before.GetEquipmentDto(false);
  meta::PartialWipeUtils::NotWipeableItems survivors = meta::PartialWipeUtils::ProcessNotWipeableItems(
      before.GetInventoryDto(), equipment, account.ItemsManager, account.EventManager,
      *_repositories.GetRepository<items::IEquipmentSettingsRepository>(), wipe.EquipmentIgnoresPartialWipe);
  if (!survivors.Rewards.empty()) {
    auto reward = std::make_shared<items::ItemsReward>();
    reward->Items = std::move(survivors.Rewards);
    const items::LetterDescription& letter = wipe.RestorePurchasedItemsLetterDescription;
    source.MailboxDto.Letters.push_back(items::MailboxUtils::CreateLetter(
        {{std::move(reward)}, items::MailboxUtils::CreateEternalLetter(letter.From, letter.Message)}));
    source.MailboxDto.Letters.back().InitialRewardsCount = 0;
  }
  if (wipe.EquipmentIgnoresPartialWipe) source.EquipmentDto = equipment;
  source.AccountDto.Nickname = before.Account().GetNickname();
  source.AccountDto.Counters = meta::PartialWipeUtils::ProcessCounters(before.Account().GetCounters());
  return survivors.SpecialSafeStash;
}

}  // namespace net
