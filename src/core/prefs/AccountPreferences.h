#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/prefs/ExternalStorage.h"
#include "engine/types/TypeInfo.h"

namespace core {

// The service to which the login id of this device is linked.
enum class ExternalLoginProvider : int32_t { None, Facebook, GooglePlayGamesServices };
void Describe(engine::TypeBuilder<ExternalLoginProvider>& t);

// The login id of this device, and stored data of its account: "account_preferences.json". The login id is the
// account's only credential. Read at the first use; every change is written at once. Main thread only.
//
// The player may copy the file to the external storage, where it survives the removal of the game: then it is written
// to both places, and read from the external storage as long as that is allowed.
class AccountPreferences {
 public:
  static constexpr std::string_view kFileName = "account_preferences.json";

  // The preferences of this device.
  static AccountPreferences& Shared();

  // `android` has to live until the player has answered its permission request.
  explicit AccountPreferences(engine::IAndroidStorage* android = nullptr) : _external(android) {}
  AccountPreferences(const AccountPreferences&) = delete;
  AccountPreferences& operator=(const AccountPreferences&) = delete;

  // The id from OverrideLoginId, otherwise the stored one. The first id is derived from the device.
  std::string GetLoginId();
  // Only applies until the program ends.
  void OverrideLoginId(std::string loginId) { _overrideLoginId = std::move(loginId); }
  // Makes a random login id without links: the device starts a new account.
  void GenerateNewLogin();
  ExternalLoginProvider GetLoginType() { return Get()._loginType; }
  void SetLoginType(ExternalLoginProvider accountLoginType);

  bool IsCoreTutorialCompleted() { return Get()._coreTutorialCompleted; }
  void SetCoreTutorialCompleted(bool value = true);
  bool TermsAndPolicyAccepted() { return Get()._termsAndPolicyAccepted; }
  void AcceptTermsAndPolicy(bool value = true);

  // The version of the content that was loaded last. Empty after an update of the program.
  std::string GetContentVersionId() { return GetVersion()._savedContentVersionId; }
  std::string GetContentVersionUrl() { return GetVersion()._savedContentVersionUrl; }
  void SetConventVersion(std::string contentVersionId, std::string contentVersionUrl);

  DeviceStorageType GetStorageType() { return Get()._storageType; }
  void MoveToExternalStorage(std::function<void()> moveCompletedCallback);
  // Loads the preferences of an earlier installation. If there are none, `nothingToLoadMessageBox` has to tell the
  // player, and to call `onClosed` when the player has confirmed. `callback` gets the result.
  void LoadFromExternalStorage(const std::function<void(std::function<void()> onClosed)>& nothingToLoadMessageBox,
                               std::function<void(bool loaded)> callback);

  // Resets the stored preferences, which takes effect at the next start: end the program after this call.
  void Reset();

 private:
  struct Preferences {
    ENGINE_RECORD(Preferences)
    Preferences();  // in the source: the compiler needs one before it knows the default values below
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
