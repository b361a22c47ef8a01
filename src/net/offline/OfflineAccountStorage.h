#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/Item.h"
#include "net/offline/OfflineSaveFile.h"

namespace core {
class ConfigVarManager;
class ILoadableRepositoryManager;
}  // namespace core
namespace meta {
struct AccountDto;
struct OfflineAccountContextSource;
}  // namespace meta

namespace net {

class OfflineMarketService;
struct OfflineAccount;

// Loads and saves the accounts of the offline meta server. The first account that logs in is stored in a file, if the
// config variables allow it; all others are new at every start. Main thread only; worker threads write the file.
class OfflineAccountStorage final : public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  OfflineAccountStorage(const core::ILoadableRepositoryManager& repositories, const core::TypeResolver& typeResolver,
                        const OfflineMarketService& market)
      : _repositories(repositories), _serializer(typeResolver), _market(market) {}
  ~OfflineAccountStorage() { EndTasks(); }

  // Whether the last login failed because neither the save nor the previous save can be read.
  bool IsSaveDamaged() const { return _isSaveDamaged; }
  // The next login makes a new account in place of the save, which is kept under another name.
  void GiveUpSave() { _isSaveGivenUp = true; }

  // Fills in the account with its stored data, or makes a new one, with a random id unless one is given. `deleted` is
  // the account's data if it was removed for a wipe, else null. The wipe happens now, also when the stored data asks
  // for it. Returns the bought safe stash that the wipe has spared, or null. Throws when a file can't be read.
  items::ItemPtr Load(OfflineAccount& account, const std::optional<core::UniqueId>& accountId,
                      const meta::OfflineAccountContextSource* deleted);
  void AddLetterFromFile(OfflineAccount& account) const;

  // Call it when the account was filled in: from now on, this account is saved, if any is. A save with items that can't
  // be made any more isn't overwritten without a copy.
  void Keep(const OfflineAccount& account);

  // All save the stored account and ignore others. RequestContextSave is for the beginning and the end of raids: it
  // saves at the next tick, and overwrites saves of other processes. RequestSaveSoon is for changes in the shelter: it
  // saves some seconds later, together with further changes. RequestSaveNow doesn't wait for further changes.
  void RequestContextSave(const core::UniqueId& accountId);
  void RequestSaveSoon(const core::UniqueId& accountId);
  void RequestSaveNow(const core::UniqueId& accountId) { RequestSave(accountId, 0); }
  void SaveIfDue(OfflineAccount& account);
  bool IsUnsaved(const core::UniqueId& accountId) const;
  // Whether the account is stored, and another process has saved it since this one has last read or written it.
  bool IsSavedByOthers(const core::UniqueId& accountId) const;
  // Brings the account's record up to date.
  void UpdateSource(OfflineAccount& account) const;
  // Saves the stored account at once, for the end of the process. Keeps newer saves of other processes, such as a
  // battle server's results.
  void SaveAtEnd(OfflineAccount& account);

 private:
  int32_t CountLostItems(const OfflineAccount& account) const;
  void RequestSave(const core::UniqueId& accountId, double seconds);
  std::string MakeSave(OfflineAccount& account) const;
  engine::Task<> Write(std::string save, bool overwritesOthers);

  // The stored account; nothing without a save. Throws when the save and the previous save are damaged.
  std::optional<meta::OfflineAccountContextSource> ReadSave();
  // Nothing for a damaged save; `fault` then describes the damage.
  std::optional<meta::OfflineAccountContextSource> ParseSave(const std::string& save, std::string& fault) const;
  meta::OfflineAccountContextSource ParseSource(const std::string& text) const;
  void CreateNew(OfflineAccount& account, const core::UniqueId& accountId) const;
  meta::AccountDto CreateAccountDto(const core::UniqueId& accountId) const;
  items::ItemPtr DoPartialWipe(const meta::OfflineAccountContextSource& before, OfflineAccount& account) const;

  const core::ILoadableRepositoryManager& _repositories;
  const core::JsonAbstractionSerializer _serializer;
  const OfflineMarketService& _market;
  std::optional<core::UniqueId> _savedAccountId;
  const std::shared_ptr<OfflineSaveFile> _file = std::make_shared<OfflineSaveFile>();
  std::optional<int64_t> _saveDueAt;  // in nanoseconds; nothing when all changes are saved or being saved
  bool _overwritesOthers = false;
  bool _isWriting = false;
  bool _isSaveDamaged = false;
  bool _isSaveGivenUp = false;
  int64_t _lastSaveNumber = 0;
};

}  // namespace net
