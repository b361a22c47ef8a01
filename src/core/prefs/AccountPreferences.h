#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/prefs/ExternalStorage.h"
#include "engine/types/TypeInfo.h"

namespace core {

// What the login id of this device is linked to.
enum class ExternalLoginProvider : int32_t { None, Facebook, GooglePlayGamesServices };
void Describe(engine::TypeBuilder<ExternalLoginProvider>& t);

// As whom this device logs in, and what it remembers of the account: "account_preferences.json". The login id is the
// account's only credential. Read on first use; every change is written at once. Main thread only.
//
// The player may move the file to the external storage, where it outlives the game: it is then written to both places,
// and read from there as long as that is allowed.
class AccountPreferences {
 public:
  static constexpr std::string_view kFileName = "account_preferences.json";

  // The device's own.
  static AccountPreferences& Shared();

  // Must live until the player has answered what it asks.
  explicit AccountPreferences(engine::IAndroidStorage* android = nullptr) : _external(android) {}
  AccountPreferences(const AccountPreferences&) = delete;
  AccountPreferences& operator=(const AccountPreferences&) = delete;

  // The id given by OverrideLoginId, else the stored one; the first is made of the device.
  std::string GetLoginId();
  // For this run only.
  void OverrideLoginId(std::string loginId) { _overrideLoginId = std::move(loginId); }
  // A random one, linked to nothing: the device begins a new account.
  void GenerateNewLogin();
  ExternalLoginProvider GetLoginType() { return Get()._loginType; }
  void SetLoginType(ExternalLoginProvider accountLoginType);

  bool IsCoreTutorialCompleted() { return Get()._coreTutorialCompleted; }
  void SetCoreTutorialCompleted(bool value = true);
  bool TermsAndPolicyAccepted() { return Get()._termsAndPolicyAccepted; }
  void AcceptTermsAndPolicy(bool value = true);

  // Of the content that this version of the program loaded last: a new version starts without.
  std::string GetContentVersionId() { return GetVersion()._savedContentVersionId; }
  std::string GetContentVersionUrl() { return GetVersion()._savedContentVersionUrl; }
  void SetConventVersion(std::string contentVersionId, std::string contentVersionUrl);

  DeviceStorageType GetStorageType() { return Get()._storageType; }
  void MoveToExternalStorage(std::function<void()> moveCompletedCallback);
  // Takes over what an earlier installation left there. When there is nothing, `nothingToLoadMessageBox` tells the
  // player, and calls what it gets when that is confirmed. The callback is told whether it was loaded.
  void LoadFromExternalStorage(const std::function<void(std::function<void()> onClosed)>& nothingToLoadMessageBox,
                               std::function<void(bool loaded)> callback);

  // Forgets everything, from the next start on: end the program after it.
  void Reset();

 private:
  struct Preferences {
    ENGINE_RECORD(Preferences)
    std::string _loginId;
    bool _coreTutorialCompleted = false;
    ExternalLoginProvider _loginType = ExternalLoginProvider::None;
    DeviceStorageType _storageType = DeviceStorageType::Internal;
    bool _termsAndPolicyAccepted = false;
    std::string _savedContentVersionId;
    std::string _savedClientVersion;
    std::string _savedContentVersionUrl;
  };

  Preferences& Get();
  Preferences& GetVersion();
  std::optional<Preferences> ReadExternal() const;
  std::optional<Preferences> ReadInternal() const;
  void Write(std::function<void()> onWritten = {});
  void WriteInternal(const Preferences& preferences) const;
  void WriteExternal(const Preferences& preferences) const;

  const ExternalStorage _external;
  std::optional<Preferences> _preferences;
  std::string _overrideLoginId;
};

}  // namespace core
