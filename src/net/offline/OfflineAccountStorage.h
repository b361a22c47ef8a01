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

struct OfflineAccount;

// Where the accounts of the offline meta server come from. The first one that logs in is kept in a file, when the
// config variables want it; all others begin anew with every start. Main thread only; workers write the file.
class OfflineAccountStorage final : public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  OfflineAccountStorage(const core::ILoadableRepositoryManager& repositories, const core::TypeResolver& typeResolver)
      : _repositories(repositories), _serializer(typeResolver) {}
  ~OfflineAccountStorage() { EndTasks(); }

  // The last account couldn't be had because neither the save nor the one before it can be read.
  bool IsSaveDamaged() const { return _isSaveDamaged; }
  // The next account that logs in begins anew instead. The damaged save stays under another name.
  void GiveUpDamagedSave() { _isSaveGivenUp = _isSaveDamaged; }

  // Gives the account its record: the stored one or a new one, with an id of its own unless one is given. `deleted` is
  // what the account was until now, if it was: a wipe that it had asked for happens here. Gives the bought safe stash
  // that survived it, or null. Throws when a file can't be read.
  items::ItemPtr Load(OfflineAccount& account, const std::optional<core::UniqueId>& accountId, OfflineAccount* deleted);
  void AddLetterFromFile(OfflineAccount& account) const;

  // Once the account could be filled: from now on it is the one that is kept, if it is to be. A save with items that
  // can't be made today isn't simply written over.
  void Keep(const OfflineAccount& account);

  // These two do something for the account that is kept. The first is for the beginning and the end of raids: it is
  // saved when it is ticked next, whatever other processes have saved. The second is for what happens at home: it is
  // saved some seconds later, together with what follows until then.
  void RequestContextSave(const core::UniqueId& accountId);
  void RequestSaveSoon(const core::UniqueId& accountId);
  void SaveIfDue(OfflineAccount& account);
  bool IsUnsaved(const core::UniqueId& accountId) const;
  // At the end of the process. What another process has saved meanwhile stays, such as a battle server's results.
  void SaveAtEnd(OfflineAccount& account);

 private:
  int32_t CountLostItems(const OfflineAccount& account) const;
  void RequestSave(const core::UniqueId& accountId, double seconds);
  std::string MakeSave(OfflineAccount& account) const;
  engine::Task<> Write(std::string save, bool overwritesOthers);

  // The kept account as it was saved, nothing without one. Throws when the file and the one before it are damaged.
  std::optional<meta::OfflineAccountContextSource> ReadSave();
  // Nothing for a damaged save; `fault` then tells what is wrong with it.
  std::optional<meta::OfflineAccountContextSource> ParseSave(const std::string& save, std::string& fault) const;
  meta::OfflineAccountContextSource ParseSource(const std::string& text) const;
  void CreateNew(OfflineAccount& account, const core::UniqueId& accountId) const;
  meta::AccountDto CreateAccountDto(const core::UniqueId& accountId) const;
  items::ItemPtr DoPartialWipe(OfflineAccount& deleted, OfflineAccount& account) const;

  const core::ILoadableRepositoryManager& _repositories;
  const core::JsonAbstractionSerializer _serializer;
  std::optional<core::UniqueId> _savedAccountId;
  const std::shared_ptr<OfflineSaveFile> _file = std::make_shared<OfflineSaveFile>();
  std::optional<int64_t> _saveDueAt;  // nanoseconds; nothing when all is saved or being saved
  bool _overwritesOthers = false;
  bool _isWriting = false;
  bool _isSaveDamaged = false;
  bool _isSaveGivenUp = false;
  int64_t _lastSaveNumber = 0;
};

}  // namespace net
