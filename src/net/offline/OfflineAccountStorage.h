#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/values/UniqueId.h"
#include "items/model/Item.h"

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

// Where the accounts of the offline meta server come from. The first one of a process is kept in a file, when the
// config variables want it; all others begin anew with every start.
class OfflineAccountStorage {
 public:
  static constexpr std::string_view kOfflineSave = "offline.save";
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  OfflineAccountStorage(const core::ILoadableRepositoryManager& repositories, const core::TypeResolver& typeResolver)
      : _repositories(repositories), _serializer(typeResolver) {}

  // Gives the account its record: the stored one or a new one, with an id of its own unless one is given. `deleted` is
  // what the account was until now, if it was: a wipe that it had asked for happens here. Gives the bought safe stash
  // that survived it, or null. Throws when a file can't be read.
  items::ItemPtr Load(OfflineAccount& account, const std::optional<core::UniqueId>& accountId, OfflineAccount* deleted);
  void AddLetterFromFile(OfflineAccount& account) const;

  // Saves the account when it is ticked next, if it is the one that is kept.
  void RequestContextSave(const core::UniqueId& accountId) { _isSaveRequested |= accountId == _savedAccountId; }
  void SaveIfRequested(OfflineAccount& account);
  // At the end of the process. What another process has saved meanwhile stays, such as a battle server's results.
  void SaveAtEnd(OfflineAccount& account);

 private:
  void Save(OfflineAccount& account);
  bool WriteSave(const meta::OfflineAccountContextSource& source);
  // False when that is somebody else's account.
  bool LoadSave(const std::string& save, OfflineAccount& account, const std::optional<core::UniqueId>& accountId);
  void CreateNew(OfflineAccount& account, const core::UniqueId& accountId) const;
  meta::AccountDto CreateAccountDto(const core::UniqueId& accountId) const;
  items::ItemPtr DoPartialWipe(OfflineAccount& deleted, OfflineAccount& account) const;

  const core::ILoadableRepositoryManager& _repositories;
  const core::JsonAbstractionSerializer _serializer;
  std::optional<core::UniqueId> _savedAccountId;
  bool _isSaveRequested = false;
  std::string _lastSave;  // the file, as this process knows it
};

}  // namespace net
