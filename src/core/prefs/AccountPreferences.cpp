#include "core/prefs/AccountPreferences.h"

#include <exception>
#include <utility>

#include "core/values/UniqueId.h"
#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("AccountPreferences");
// A file that can't be read is kept under this name: the login id in it may still be saved by hand.
constexpr std::string_view kBrokenFileName = "account_preferences.json.broken";

}  // namespace

void Describe(engine::TypeBuilder<ExternalLoginProvider>& t) {
  using Provider = ExternalLoginProvider;
  t.Value("None", Provider::None)
      .Value("Facebook", Provider::Facebook)
      .Value("GooglePlayGamesServices", Provider::GooglePlayGamesServices);
}

void AccountPreferences::Preferences::Describe(engine::TypeBuilder<Preferences>& t) {
  t.Field("_loginId", &Preferences::_loginId);
  t.Field("_coreTutorialCompleted", &Preferences::_coreTutorialCompleted);
  t.Field("_loginType", &Preferences::_loginType);
  t.Field("_storageType", &Preferences::_storageType);
  t.Field("_termsAndPolicyAccepted", &Preferences::_termsAndPolicyAccepted);
  t.Field("_savedContentVersionId", &Preferences::_savedContentVersionId);
  t.Field("_savedClientVersion", &Preferences::_savedClientVersion);
  t.Field("_savedContentVersionUrl", &Preferences::_savedContentVersionUrl);
}

AccountPreferences& AccountPreferences::Shared() {
  static auto& shared = *new AccountPreferences(engine::CurrentPlatform().AndroidStorage());
  return shared;
}

AccountPreferences::Preferences::Preferences() = default;

// --- Reading

AccountPreferences::Preferences& AccountPreferences::Get() {
  if (_preferences) return *_preferences;
  _preferences = ReadExternal();
  if (_preferences) return *_preferences;
  _preferences = ReadInternal();
  if (!_preferences) {
    _preferences.emplace();
  } else if (_preferences->_storageType == DeviceStorageType::External) {
    kLog.Warn("User revoked permissions");
    _preferences->_storageType = DeviceStorageType::Internal;
  }
  return *_preferences;
}

std::optional<AccountPreferences::Preferences> AccountPreferences::ReadExternal() const {
  const std::optional<std::string> text = _external.Read(kFileName);
  if (!text) return std::nullopt;
  try {
    auto preferences = engine::FromJson<std::optional<Preferences>>(*text, engine::JsonOptions::Meta());
    if (preferences) return preferences;
    kLog.Error("External storage contains file with null preferences");
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't get account preferences");
  }
  _external.Write(kBrokenFileName, *text);
  return std::nullopt;
}

std::optional<AccountPreferences::Preferences> AccountPreferences::ReadInternal() const {
  const std::optional<std::string> text = engine::ReadText(engine::PersistentFolder(), kFileName);
  if (!text) return std::nullopt;
  try {
    auto preferences = engine::FromJson<std::optional<Preferences>>(*text, engine::JsonOptions::Meta());
    if (preferences) return preferences;
    kLog.Error("Can't read account preferences from internal storage (file={file})", kFileName);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't get account preferences");
  }
  engine::ReplaceFile(kBrokenFileName, *text);
  return std::nullopt;
}

AccountPreferences::Preferences& AccountPreferences::GetVersion() {
  Preferences& preferences = Get();
  if (preferences._savedClientVersion == engine::AppVersion()) return preferences;
  preferences._savedClientVersion = engine::AppVersion();
  preferences._savedContentVersionId.clear();
  preferences._savedContentVersionUrl.clear();
  Write();
  return preferences;
}

std::string AccountPreferences::GetLoginId() {
  if (!engine::TrimBlanks(_overrideLoginId).empty()) return _overrideLoginId;
  Preferences& preferences = Get();
  if (preferences._loginId.empty()) {
    preferences._loginId = engine::DeviceId();
    Write();
  }
  return preferences._loginId;
}

// --- Writing

void AccountPreferences::Write(std::function<void()> onWritten) {
  Preferences& preferences = Get();
  if (preferences._storageType != DeviceStorageType::External) return WriteInternal(preferences);
  if (_external.IsAccessible()) {
    WriteExternal(preferences);
    WriteInternal(preferences);
    if (onWritten) onWritten();
    return;
  }
  _external.RequestAccess([this, onWritten = std::move(onWritten)](DeviceStorageType newStorageType) {
    Preferences& asked = Get();
    const DeviceStorageType oldStorageType = std::exchange(asked._storageType, newStorageType);
    if (newStorageType == DeviceStorageType::External) {
      WriteExternal(asked);
    } else {
      kLog.Warn(
          "User declined external storage access (oldStorageType={oldStorageType};newStorageType={newStorageType})",
          oldStorageType, newStorageType);
    }
    WriteInternal(asked);
    if (onWritten) onWritten();
  });
}

void AccountPreferences::WriteInternal(const Preferences& preferences) const {
  if (!engine::ReplaceFile(kFileName, engine::ToJson(preferences, engine::JsonOptions::Meta().Indented())))
    kLog.Error("Can't write account preferences");
}

void AccountPreferences::WriteExternal(const Preferences& preferences) const {
  if (!_external.Write(kFileName, engine::ToJson(preferences, engine::JsonOptions::Meta().Indented())))
    kLog.Error("Can't write account preferences");
}

void AccountPreferences::GenerateNewLogin() {
  Get()._loginId = UniqueId::New().ToString();
  Get()._loginType = ExternalLoginProvider::None;
  Write();
}

void AccountPreferences::SetLoginType(ExternalLoginProvider accountLoginType) {
  Get()._loginType = accountLoginType;
  Write();
}

void AccountPreferences::SetCoreTutorialCompleted(bool value) {
  Get()._coreTutorialCompleted = value;
  Write();
}

void AccountPreferences::AcceptTermsAndPolicy(bool value) {
  Get()._termsAndPolicyAccepted = value;
  Write();
}

void AccountPreferences::SetConventVersion(std::string contentVersionId, std::string contentVersionUrl) {
  Get()._savedContentVersionId = std::move(contentVersionId);
  Get()._savedContentVersionUrl = std::move(contentVersionUrl);
  Write();
}

void AccountPreferences::Reset() {
  // Resets the external copy, too, because it is read first.
  if (_external.Read(kFileName)) WriteExternal(Preferences());
  WriteInternal(Preferences());
}

// --- The external copy

void AccountPreferences::MoveToExternalStorage(std::function<void()> moveCompletedCallback) {
  Get()._storageType = DeviceStorageType::External;
  Write(std::move(moveCompletedCallback));
}

void AccountPreferences::LoadFromExternalStorage(
    const std::function<void(std::function<void()> onClosed)>& nothingToLoadMessageBox,
    std::function<void(bool loaded)> callback) {
  const auto load = [this, nothingToLoadMessageBox, callback] {
    if (std::optional<Preferences> loaded = ReadExternal()) {
      _preferences = std::move(loaded);
      callback(true);
    } else {
      nothingToLoadMessageBox([callback] { callback(false); });
    }
  };
  if (_external.IsAccessible()) return load();
  _external.RequestAccess([this, load, callback](DeviceStorageType newStorageType) {
    if (newStorageType == DeviceStorageType::External) return load();
    kLog.Warn("User declined external storage access while load old preferences (newStorageType={newStorageType})",
              newStorageType);
    if (Get()._storageType != newStorageType) {
      Get()._storageType = newStorageType;
      WriteInternal(Get());
    }
    callback(false);
  });
}

}  // namespace core
