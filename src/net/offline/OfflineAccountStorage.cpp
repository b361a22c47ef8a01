/*
 * Loads, creates and saves the accounts of the offline meta server. Load fills an account's source
 * from the save file, a context file or the start data, and Keep then ties a kept account to the
 * save by remembering its id. From there on, requests only note when a save is due; SaveIfDue
 * turns the live account into text once that time has come, and Write stores it on a worker and
 * requests another save after a failure. Requests for accounts other than the remembered one are
 * ignored.
 */
#include "net/offline/OfflineAccountStorage.h"

#include <algorithm>
#include <filesystem>

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/tasks/Workers.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/dto/DtoIds.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/account/PartialWipeUtils.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/skills/SkillUtils.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineLetterFactory.h"
#include "net/offline/OfflineMarket.h"
#include "net/session/TutorialConstants.h"

namespace net {

using core::UniqueId;
using items::CounterType;
using meta::OfflineAccountContextSource;

namespace {

const engine::Logger kLog = engine::Logger::Get("OfflineMetaServer");

// RegisterConfigVars sets these pointers, so it has to run before an account is loaded or created.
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

// Seconds.
constexpr double kSaveDelay = 3;
constexpr double kRetryDelay = 10;

// The number of sessions of a player who has finished the tutorial.
constexpr int32_t kSessionsAfterTutorial = 5;

// ReadText takes the folder and the name apart. The absolute path gives even a bare file name a
// folder, that of the working directory.
std::string ReadFile(const std::string& path) {
  const std::filesystem::path file = std::filesystem::absolute(path);
  const auto text = engine::ReadText(file.parent_path().string(), file.filename().string());
  if (!text) throw engine::Error("There is no file " + path);
  return *text;
}

// Gives the quest for beginners its new id, because its old one now belongs to the tutorial. Players keep their
// progress.
void RenameBeginnersQuest(meta::AccountQuests& quests) {
  const UniqueId renamed = *UniqueId::Parse("9de50000-0000-4000-8000-000000000007");
  const auto rename = [&](UniqueId& dataId) {
    if (dataId == TutorialConstants::TutorialQuestDataId) dataId = renamed;
  };
  std::ranges::for_each(quests.AvailableQuestsDataId, rename);
  rename(quests.SpoilerQuestDataId);
  // The projection hands `rename` just the id inside each entry, so the rest of the entry stays as
  // it is.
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

std::optional<OfflineAccountContextSource> OfflineAccountStorage::ReadSave() {
  // Returns nothing when the save is missing or given up, and throws when neither the file nor the
  // one before it can be parsed. _isSaveDamaged remains set only in the case of that exception.
  const std::optional<std::string> save = _file->Read();
  _isSaveDamaged = false;
  // The exchange clears the flag, so giving up a save holds for one read. The next call parses the
  // file again.
  if (std::exchange(_isSaveGivenUp, false)) {
    _file->KeepWhatWasRead();
    return std::nullopt;
  }
  if (!save) return std::nullopt;
  std::string fault;
  if (auto source = ParseSave(*save, fault)) return source;
  kLog.Error("{File} is damaged, taking the one before it (Fault={Fault})", OfflineSaveFile::kOfflineSave, fault);
  // Stays in the message when there is no previous file; otherwise ParseSave replaces it with the
  // actual fault.
  std::string previousFault = "missing";
  const std::optional<std::string> previous = OfflineSaveFile::ReadPrevious();
  auto source = previous ? ParseSave(*previous, previousFault) : std::nullopt;
  _isSaveDamaged = !source;
  if (_isSaveDamaged)
    throw engine::Error(engine::Format("Can't read {0} ({1}), nor the one before it ({2})",
                                       OfflineSaveFile::kOfflineSave, fault, previousFault));
  _file->KeepWhatWasRead();
  return source;
}

// Turns parser exceptions into text in `fault`, so that ReadSave can go on to the previous file. A
// source without an account id is a fault as well, because the id decides which account belongs to
// the file.
std::optional<OfflineAccountContextSource> OfflineAccountStorage::ParseSave(const std::string& save,
                                                                            std::string& fault) const {
  try {
    OfflineAccountContextSource source = ParseSource(save);
    RenameBeginnersQuest(source.AccountQuests);
    if (!source.AccountDto.AccountId.IsEmpty()) return source;
    fault = "It names no account";
  } catch (const std::exception& exception) {
    fault = exception.what();
  }
  return std::nullopt;
}

OfflineAccountContextSource OfflineAccountStorage::ParseSource(const std::string& text) const {
  auto source = _serializer.DeserializeObject<OfflineAccountContextSource>(text);
  source.AccountDto.Counters.MigrateData();
  // The source has these two fields at its top level, but the quests use them inside
  // AccountQuests. They are moved out here, and UpdateSource has to fill them again before each
  // save.
  source.AccountQuests.DynamicQuestSlots = std::move(source.DynamicQuestSlots);
  source.AccountQuests.DynamicQuestsConfigurationData = std::move(source.DynamicQuestsConfigurationData);
  return source;
}

void OfflineAccountStorage::Keep(const OfflineAccount& account) {
  if (!account.IsKept) return;
  // Has to come before RequestSave, which ignores an account that isn't the saved one. The delay
  // of 0 makes the save due at once, but nothing is written until SaveIfDue is called.
  _savedAccountId = account.Account->GetId();
  RequestSave(*_savedAccountId, 0);
  // The source still has the stored items here. The save requested above will take the items from
  // the live context instead, so what was read has to be kept before SaveIfDue writes.
  const int32_t lost = CountLostItems(account);
  if (lost == 0) return;
  kLog.Error("{Count} items of the saved account can't be made", lost);
  _file->KeepWhatWasRead();
}

int32_t OfflineAccountStorage::CountLostItems(const OfflineAccount& account) const {
  const OfflineAccountContextSource& source = account.Source;
  int32_t lost = 0;
  // Adds the stored items that fail the test: of 10 items with 8 found, 2 are lost. A container
  // without a list adds nothing.
  const auto count = [&](const std::optional<std::vector<items::ItemDto>>& stored, const auto& isThere) {
    if (stored)
      lost += static_cast<int32_t>(stored->size()) - static_cast<int32_t>(std::ranges::count_if(*stored, isThere));
  };
  // Inventory and equipment are checked against the items that were really made, so the account's
  // ItemsManager has to be filled before this call.
  const auto isInUse = [&](const items::ItemDto& item) { return account.ItemsManager.Find(item.Id) != nullptr; };
  count(source.InventoryDto.ItemsContainerDto.Items, isInUse);
  count(source.EquipmentDto.Items, isInUse);
  const auto& templates = *_repositories.GetRepository<items::IItemTemplatesRepository>();
  lost += static_cast<int32_t>(std::ranges::count_if(
      source.MarketLots, [&](const auto& lot) { return !templates.TryGetData(lot.ItemTemplateId); }));
  // Looks for the templates of shelter modules, not for their ids, because a build replaces the module's item.
  if (source.ShelterItemDto && source.ShelterItemDto->Container)
    count(source.ShelterItemDto->Container->Items,
          [&](const items::ItemDto& item) { return templates.TryGetData(item.TemplateId) != nullptr; });
  return lost;
}

void OfflineAccountStorage::RequestSave(const UniqueId& accountId, double seconds) {
  // Before the first Keep there is no saved id, which differs from every account id, so the
  // request is dropped.
  if (accountId != _savedAccountId) return;
  const int64_t dueAt = engine::CurrentClock().Nanoseconds() + static_cast<int64_t>(seconds * 1e9);
  // The earlier time wins. With a save due in 1 second, a request for 3 seconds changes nothing
  // and a request for 0 seconds brings it forward; a stream of requests can't postpone a save.
  _saveDueAt = std::min(_saveDueAt.value_or(dueAt), dueAt);
}

void OfflineAccountStorage::RequestContextSave(const UniqueId& accountId) {
  RequestSave(accountId, 0);
  // Once set, the flag lasts until a save takes it over; an ordinary request in between doesn't
  // clear it.
  _overwritesOthers |= accountId == _savedAccountId;
}

// Changes that follow within the delay share one save.
void OfflineAccountStorage::RequestSaveSoon(const UniqueId& accountId) {
  RequestSave(accountId, kSaveDelay);
}

// Also covers the time after a failed write: Write clears _isWriting and requests the next save
// without waiting in between, so the account doesn't look saved for a moment.
bool OfflineAccountStorage::IsUnsaved(const UniqueId& accountId) const {
  return accountId == _savedAccountId && (_saveDueAt || _isWriting);
}

void OfflineAccountStorage::SaveIfDue(OfflineAccount& account) {
  // One write runs at a time. A save that falls due meanwhile stays noted and starts with a later
  // call.
  if (!_saveDueAt || _isWriting || account.Account->GetId() != _savedAccountId) return;
  if (engine::CurrentClock().Nanoseconds() < *_saveDueAt) return;
  // Cleared before the write starts, so that a change made during the write can request a save of
  // its own.
  _saveDueAt.reset();
  Write(MakeSave(account), std::exchange(_overwritesOthers, false));
}

engine::Task<> OfflineAccountStorage::Write(std::string save, bool overwritesOthers) {
  _isWriting = true;
  // The lambda has its own copies and doesn't use the storage object from the worker. The number
  // is drawn here, before the work is handed over, so the numbers follow the order in which the
  // saves were made.
  auto write = [file = _file, save = std::move(save), number = ++_lastSaveNumber, overwritesOthers] {
    return file->Write(save, number, overwritesOthers);
  };
  const engine::Task<OfflineSaveFile::Result> writing = engine::RunLong("Saving the account", std::move(write));
  const OfflineSaveFile::Result result = co_await writing;
  _isWriting = false;
  if (result != OfflineSaveFile::Result::Failed) co_return;
  // SaveIfDue has cleared the flag for this write, so a failure has to put it back. The `|=`
  // preserves a flag that was set during the write, and RequestSave likewise keeps a due time
  // earlier than the 10 seconds.
  _overwritesOthers |= overwritesOthers;
  RequestSave(*_savedAccountId, kRetryDelay);
}

bool OfflineAccountStorage::IsSavedByOthers(const UniqueId& accountId) const {
  return accountId == _savedAccountId && _file->IsChangedByOthers();
}

// Writes directly on the calling thread, whether or not a save is due. The write has a higher
// number than one that may still be running on a worker.
void OfflineAccountStorage::SaveAtEnd(OfflineAccount& account) {
  if (account.Account->GetId() == _savedAccountId)
    _file->Write(MakeSave(account), ++_lastSaveNumber, _overwritesOthers);
}

std::string OfflineAccountStorage::MakeSave(OfflineAccount& account) const {
  UpdateSource(account);
  return _serializer.SerializeObject(account.Source);
}

// Copies back what the account keeps outside its source while in use. Quests, shops, missions and
// notifications aren't fetched, because the context works on them in the source itself.
void OfflineAccountStorage::UpdateSource(OfflineAccount& account) const {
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
  source.PartialWipeRequested = context.PartialWipeRequested;
  _market.StoreTrader(source);
  // The reverse of the moves in ParseSource, but as copies, since the account goes on using its
  // quests after the save.
  source.DynamicQuestSlots = source.AccountQuests.DynamicQuestSlots;
  source.DynamicQuestsConfigurationData = source.AccountQuests.DynamicQuestsConfigurationData;
}

// --- The record of an account

items::ItemPtr OfflineAccountStorage::Load(OfflineAccount& account, const std::optional<UniqueId>& accountId,
                                           const OfflineAccountContextSource* deleted) {
  // Until an account is kept, any id qualifies, or none. Afterwards only the saved id does, and a
  // call without an id gets an account outside the file.
  const bool canBeKept = _fullOffline->BoolValue() && (!_savedAccountId || _savedAccountId == accountId);
  std::optional<OfflineAccountContextSource> saved = canBeKept && !deleted ? ReadSave() : std::nullopt;
  // The save of another account is left alone: as `saved` then has a value, the account made below
  // isn't kept and can't overwrite the file.
  if (saved && (!accountId || accountId == saved->AccountDto.AccountId)) {
    account.IsKept = true;
    // The wipe returns an item that the caller has to take over; the other ways through Load
    // return null.
    if (saved->PartialWipeRequested) return DoPartialWipe(*saved, account);
    account.Source = std::move(*saved);
    return nullptr;
  }
  const std::string& contextFile = _loadContextFromFile->Value();
  if (!engine::TrimBlanks(contextFile).empty()) {
    // The context file brings its own account id, so it can't be combined with a given one.
    if (accountId)
      throw engine::Argument(engine::Format("Incorrect configuration (overrideAccountId={0};loadContextFromFile={1})",
                                            *accountId, contextFile));
    account.Source = ParseSource(ReadFile(contextFile));
    return nullptr;
  }
  // A new player with a given id comes from another process, which keeps the account itself.
  account.IsKept = canBeKept && !saved && (!accountId || _savedAccountId);
  // The record of the deleted account serves as the state before the wipe, which is why the save
  // wasn't read for it above.
  if (deleted) return DoPartialWipe(*deleted, account);
  CreateNew(account, accountId ? *accountId : UniqueId::New());
  // Players of one raid need different names: "Who killed you" would tell the victim's own.
  if (accountId && !account.IsKept) account.Source.AccountDto.Nickname = "Guest " + accountId->ToString().substr(0, 4);
  return nullptr;
}

void OfflineAccountStorage::AddLetterFromFile(OfflineAccount& account) const {
  // Has to run after Load, which sets the mailbox anew and would drop the letter. A blank path
  // turns this off.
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
  // The repository's data is the same for each new account. Without new ids, two accounts would
  // have items with equal ids.
  items::InventoryDtoUtils::AssignNewItemIds(source.InventoryDto);
}

meta::AccountDto OfflineAccountStorage::CreateAccountDto(const UniqueId& accountId) const {
  meta::AccountDto account;
  // The counter gets one less than the configured number: 3 stores 2. Values below 1, such as the
  // default -1, leave it alone, and a valid number takes precedence over the disabled tutorial.
  if (const int32_t number = _overrideBattleSessionNumber->IntValue(); number >= 1) {
    kLog.Info("Battle session number overridden, BattleSessionsFinishedCount set to {0}", number);
    account.Counters.SetValue(CounterType::SessionNumber, number - 1);
  } else if (_disableBattleSessionTutorial->BoolValue()) {
    kLog.Info("Battle session tutorial disabled, BattleSessionsFinishedCount set ot {0}", kSessionsAfterTutorial);
    account.Counters.SetValue(CounterType::SessionNumber, kSessionsAfterTutorial);
  }
  // Independent of the number above and stored unchanged: 3 stores 3.
  if (const int32_t count = _overrideBattleSessionSurvivedCount->IntValue(); count >= 1) {
    kLog.Info("Battle session survived count overriden, BattleSessionsSurvivedCount set to {0}", count);
    account.Counters.SetValue(CounterType::SessionSurvivedCount, count);
  }
  account.ExperienceDto = {.Level = _initialAccountLevel->IntValue(),
                           .NextLevelExperienceGoal = _nextLevelExp->IntValue()};
  account.SkillsDto = meta::SkillUtils::GetOfflineRandomSkills();
  account.Nickname = "9yj-6moy";
  const auto& templates = _repositories.GetRepository<items::IItemTemplatesRepository>()->GetAllData();
  const auto chip = std::ranges::find_if(
      templates, [](const auto& row) { return row->template HasComponent<items::AuthenticatorChipComponent>(); });
  // The first template with the chip component is used; without one, the id keeps its default.
  if (chip != templates.end()) account.AuthChipTemplateId = (*chip)->Id();
  account.AccountId = accountId;
  return account;
}

items::ItemPtr OfflineAccountStorage::DoPartialWipe(const OfflineAccountContextSource& before,
                                                    OfflineAccount& account) const {
  // Starts from a new account with the old id and then carries over what survives. This has to
  // come first, because it overwrites the account data, equipment and mailbox that the steps below
  // change.
  CreateNew(account, before.AccountDto.AccountId);
  // Needs a wipe request in `before`. Load checks that for the saved account; for a deleted one,
  // its caller has to provide it.
  const meta::PartialWipeParameter& wipe = *before.PartialWipeRequested;
  OfflineAccountContextSource& source = account.Source;
  if (!wipe.MessageAfterWipe.IsEmpty()) {
    auto message = std::make_shared<meta::ShowMessageBoxNotification>();
    message->Message = wipe.MessageAfterWipe;
    source.AccountNotifications.AddNotification(meta::Notification::Create(std::move(message), false));
  }
  source.PurchasedSkus = before.PurchasedSkus;
  // Replaces the initial letters from CreateNew, so the letter with the rewards can only be added
  // after this.
  source.MailboxDto.Letters = meta::PartialWipeUtils::ProcessLetters(items::Mailbox(before.MailboxDto));

  // Gathers the survivors from the inventory, the equipment and the goods on the market. Most of
  // them travel as rewards in a letter; the special stash is returned separately.
  meta::PartialWipeUtils::NotWipeableItems survivors = meta::PartialWipeUtils::ProcessNotWipeableItems(
      before.InventoryDto, before.EquipmentDto, _market.MakeGoods(before, account.ItemsManager), account.ItemsManager,
      account.EventManager, *_repositories.GetRepository<items::IEquipmentSettingsRepository>(),
      wipe.EquipmentIgnoresPartialWipe);
  if (!survivors.Rewards.empty()) {
    auto reward = std::make_shared<items::ItemsReward>();
    reward->Items = std::move(survivors.Rewards);
    const items::LetterDescription& letter = wipe.RestorePurchasedItemsLetterDescription;
    source.MailboxDto.Letters.push_back(items::MailboxUtils::CreateLetter(
        {{std::move(reward)}, items::MailboxUtils::CreateEternalLetter(letter.From, letter.Message)}));
    source.MailboxDto.Letters.back().InitialRewardsCount = 0;
  }
  // Without this option, the start equipment from CreateNew remains.
  if (wipe.EquipmentIgnoresPartialWipe) source.EquipmentDto = before.EquipmentDto;
  // Only the name and the processed counters return to the account data. Level, experience and
  // skills stay those of a new account, and counters set by the config variables are replaced.
  source.AccountDto.Nickname = before.AccountDto.Nickname;
  source.AccountDto.Counters = meta::PartialWipeUtils::ProcessCounters(before.AccountDto.Counters);
  // Isn't stored in the source here, so it would be lost if the caller of Load ignored it.
  return survivors.SpecialSafeStash;
}

}  // namespace net
