
/*
 * Tests the settings a player keeps on the device and a few helpers around them: the account file
 * with its external copy, the game preferences laid over defaults, languages, packaged files and
 * the boxes for network problems. Most tests write a file into a temporary folder, load it and
 * compare the result, then often load it again through a new object to prove that a change was
 * saved. Android storage is played by a class that answers permission requests at once, so
 * callbacks have run by the time a call returns. Shared state such as the packaged folder must be
 * put back by the test that changes it.
 */
#include <gtest/gtest.h>

#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/NetworkProblems.h"
#include "core/prefs/AccountPreferences.h"
#include "core/prefs/GamePreferences.h"
#include "core/prefs/PackagedFiles.h"
#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/files/KeyValues.h"
#include "engine/locale/StringTables.h"
#include "engine/platform/Platform.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace core {

namespace {

using engine::IAndroidStorage;
using engine::LogCapture;
using engine::LogLevel;
using Answer = IAndroidStorage::Answer;

// A device with two volumes: its internal storage and a memory card.
class Android final : public IAndroidStorage {
 public:
  explicit Android(std::string folder) : _folder(std::move(folder)) {}

  bool IsGranted(std::string_view) const override { return isGranted; }
  // Answers within the call, once for each of the two permissions. isGranted is set first, so a
  // callback that asks IsGranted already sees the final state, which is true only if both answers
  // are Granted.
  void Request(const std::vector<std::string>& permissions,
               std::function<void(std::string_view, Answer)> onAnswer) override {
    isGranted = answers == std::array{Answer::Granted, Answer::Granted};
    for (size_t i = 0; i < 2; ++i) onAnswer(permissions[i], answers[i]);
  }
  // The account file's external copy is expected on the first of these, see _external below.
  std::vector<Directory> ExternalFilesDirs() const override {
    return {{_folder + "/card", true, false}, {_folder + "/emulated", true, true}};
  }

  bool isGranted = false;
  std::array<Answer, 2> answers{Answer::Granted, Answer::Granted};

 private:
  const std::string _folder;
};

// Gives each test its own folder and device. Names passed to Read and Write are relative to that
// folder, where AccountPreferences also keeps its file while the folder exists.
class AccountPreferencesTest : public testing::Test {
 protected:
  std::string Read(const std::string& name) const {
    // A missing file becomes a readable text, so that a failed comparison shows what happened.
    return engine::ReadText(_folder.Path(), name).value_or("(missing)");
  }
  void Write(const std::string& name, std::string_view text) const {
    engine::ReplaceFileIn(_folder.Path(), name, engine::BytesOf(text));
  }

  const std::string _internal{AccountPreferences::kFileName};
  const std::string _external = "card/" + std::string(engine::kAppIdentifier) + "/" + _internal;
  // Must come before _android, which is built from its path.
  const engine::TemporaryFolder _folder;
  Android _android{_folder.Path()};
  LogCapture _log;
};

}  // namespace

TEST_F(AccountPreferencesTest, AFreshDeviceLogsInAsItself) {
  AccountPreferences preferences;
  EXPECT_EQ(preferences.GetLoginId(), engine::DeviceId());
  // Compares the whole file: the login type and the storage type are left out while they have
  // their default values.
  EXPECT_EQ(Read(_internal), "{\n  \"_loginId\": \"" + engine::DeviceId() +
                                 "\",\n  \"_savedContentVersionId\": \"\",\n  \"_savedClientVersion\": \"\",\n"
                                 "  \"_savedContentVersionUrl\": \"\"\n}");
  preferences.OverrideLoginId("other");
  EXPECT_EQ(preferences.GetLoginId(), "other");
  preferences.OverrideLoginId(" ");
  preferences.SetLoginType(ExternalLoginProvider::Facebook);
  // A new object knows only what is in the file, so this proves that the setter saved the type.
  EXPECT_EQ(AccountPreferences().GetLoginType(), ExternalLoginProvider::Facebook);
  EXPECT_NE(Read(_internal).find("\"_loginType\": 1"), std::string::npos) << Read(_internal);
  preferences.GenerateNewLogin();
  EXPECT_NE(AccountPreferences().GetLoginId(), engine::DeviceId());
  // A new login also drops the external provider, since that belonged to the former account.
  EXPECT_EQ(AccountPreferences().GetLoginType(), ExternalLoginProvider::None);
}

TEST_F(AccountPreferencesTest, ANewProgramVersionForgetsTheContentVersion) {
  AccountPreferences preferences;
  EXPECT_EQ(preferences.GetContentVersionId(), "");
  preferences.SetConventVersion("7", "https://content");
  EXPECT_EQ(AccountPreferences().GetContentVersionUrl(), "https://content");
  // Plays a file left by another program version: the content version must go, the login must
  // stay.
  Write(_internal, R"({"_loginId": "me", "_savedContentVersionId": "7", "_savedClientVersion": "0.0.0-old"})");
  EXPECT_EQ(AccountPreferences().GetContentVersionId(), "");
  EXPECT_EQ(AccountPreferences().GetLoginId(), "me");
  // The file itself has been rewritten, so the old version won't be compared again at the next
  // start.
  EXPECT_EQ(Read(_internal).find("0.0.0-old"), std::string::npos);
}

TEST_F(AccountPreferencesTest, ABrokenFileIsKeptAndTheOtherCopyUsed) {
  _android.isGranted = true;
  Write(_internal, R"({"_loginId": "me", "_storageType": 1})");
  // The external copy is cut off in the middle of a string, as after an interrupted write, while
  // the internal one is whole.
  Write(_external, R"({"_loginId": "m)");
  AccountPreferences preferences(&_android);
  EXPECT_EQ(preferences.GetLoginId(), "me");
  // With its external copy unreadable, the account falls back to internal storage, although the
  // file names another type and permission is granted.
  EXPECT_EQ(preferences.GetStorageType(), DeviceStorageType::Internal);
  EXPECT_EQ(_log.Count(LogLevel::Warn, "User revoked permissions"), 1);
  // The unreadable text is kept under another name instead of being overwritten.
  EXPECT_EQ(Read(_external + ".broken"), R"({"_loginId": "m)");

  // Valid JSON with a value of the wrong type counts as broken too. Without a device storage there
  // is no second copy, so the device id is used again.
  Write(_internal, R"({"_loginId": 5})");
  AccountPreferences fresh;
  EXPECT_EQ(fresh.GetLoginId(), engine::DeviceId());
  EXPECT_EQ(Read(_internal + ".broken"), R"({"_loginId": 5})");
}

TEST_F(AccountPreferencesTest, TheExternalCopyOutlivesTheGameUntilItIsReset) {
  AccountPreferences before(&_android);
  // Makes the login differ from the device id; otherwise a fresh file would give the same id and
  // the test would prove nothing.
  before.GenerateNewLogin();
  const std::string loginId = before.GetLoginId();
  bool isMoved = false;
  before.MoveToExternalStorage([&] { isMoved = true; });
  EXPECT_TRUE(isMoved);
  EXPECT_EQ(Read(_external), Read(_internal));

  // Plays a new installation: the internal file knows no login and the permission has to be asked
  // for again.
  Write(_internal, "{}");
  _android.isGranted = false;
  AccountPreferences after(&_android);
  EXPECT_FALSE(after.IsCoreTutorialCompleted());
  // Empty until the callback has run, so a call that never reports differs from one that reports
  // false.
  std::optional<bool> isLoaded;
  const auto load = [&] {
    // The first callback gets a function to call when the player has closed the explanation; this
    // one closes it at once. The request that follows is granted, because the answers are still
    // both Granted.
    after.LoadFromExternalStorage([](std::function<void()> onClosed) { onClosed(); },
                                  [&](bool loaded) { isLoaded = loaded; });
    return isLoaded;
  };
  EXPECT_EQ(load(), true);
  EXPECT_EQ(after.GetLoginId(), loginId);

  after.Reset();
  // Reset must reach the external copy too, or the old login would return from there.
  EXPECT_NE(AccountPreferences(&_android).GetLoginId(), loginId);
  std::remove((_folder.Path() + "/" + _external).c_str());
  // isLoaded still holds true from the first call, so false shows that the callback ran again and
  // found no copy.
  EXPECT_EQ(load(), false);
}

TEST_F(AccountPreferencesTest, BothPermissionsAreNeeded) {
  // One refusal is enough to stay on internal storage, and a refusal for good is remembered as a
  // state of its own.
  const std::pair<std::array<Answer, 2>, DeviceStorageType> cases[] = {
      {{Answer::Granted, Answer::Granted}, DeviceStorageType::External},
      {{Answer::Granted, Answer::Denied}, DeviceStorageType::Internal},
      {{Answer::Granted, Answer::DeniedForGood}, DeviceStorageType::ExternalDenied}};
  for (const auto& [answers, expected] : cases) {
    // Takes back what the first case was granted, so that the next one has to ask again.
    _android.isGranted = false;
    _android.answers = answers;
    AccountPreferences preferences(&_android);
    // An empty callback is allowed, even where the move succeeds.
    preferences.MoveToExternalStorage({});
    EXPECT_EQ(preferences.GetStorageType(), expected);
  }
  AccountPreferences elsewhere;
  // Without a device storage the move does nothing and the type stays Internal.
  elsewhere.MoveToExternalStorage({});
  EXPECT_EQ(elsewhere.GetStorageType(), DeviceStorageType::Internal);
}

TEST(InputSettings, EachCameraTurnsAsThePlayerLikes) {
  using Type = InputSettings::CameraType;
  InputSettings settings;
  // Fields that the text doesn't name keep their defaults, which the tests for FirstPersonAiming
  // below rely on.
  engine::MergeJson(R"({
    "_thirdPersonAimingCameraSensitivitySettings": {"Horizontal": {"_step": 0.05, "Value": 0.125}, "Vertical": {"Value": 9}},
    "_aimDownSightCameraSensitivitySettings": [
      {"Horizontal": {"Value": 0.8}}, {"Horizontal": {"Value": 0.3}, "Magnification": 4}] })",
                    settings, engine::JsonOptions::Plain());
  const auto horizontal = [&](Type type, float magnification) {
    return settings.GetCameraSensitivitySettings(type, magnification).Horizontal.Value();
  };
  // 0.125 lies halfway between the steps 0.10 and 0.15 and comes out as 0.1.
  EXPECT_FLOAT_EQ(horizontal(Type::ThirdPersonAiming, 1), 0.1f);
  // 9 is above the range and is cut to its upper end, 4.
  EXPECT_EQ(settings.GetCameraSensitivitySettings(Type::ThirdPersonAiming, 1).Vertical.Value(), 4);
  EXPECT_EQ(horizontal(Type::FirstPersonAiming, 1), 1);
  // 3.7 is close enough to 4 to use the settings for that magnification; 6 is not.
  EXPECT_FLOAT_EQ(horizontal(Type::AimDownSight, 3.7f), 0.3f);
  EXPECT_FLOAT_EQ(horizontal(Type::AimDownSight, 6), 0.8f)
      << "a magnification without settings gets the first settings";
}

TEST(GamePreferences, TheFileGoesOverTheDefaults) {
  const engine::TemporaryFolder folder;
  LogCapture log;
  GamePreferences defaults, loaded;
  // The last number is the step: volumes go 0, 0.25, 0.5 and so on, and 0.5 is the default.
  defaults.SoundSettings.MusicVolume = {0.5f, 0, 1, 0.25f};
  defaults.SoundSettings.SoundsVolume.SetValue(1);
  defaults.GameplaySettings.DisplayDebugInfo.Value = true;
  // There is no file yet. That is no failure: the defaults are taken and a file is written.
  ASSERT_TRUE(GamePreferences::Load(defaults, loaded));
  ASSERT_TRUE(engine::ReadText(folder.Path(), GamePreferences::kDefaultFileName));

  engine::ReplaceFile(GamePreferences::kDefaultFileName,
                      R"({"_soundSettings": {"_musicVolume": {"Value": 0.1}, "_soundsVolume": null},
                                            "_gameplaySettings": {"_aimAssist": {"Value": false}}})");
  ASSERT_TRUE(GamePreferences::Load(defaults, loaded));
  // The file's 0.1 is fitted to the steps of the defaults, and 0 is nearer than 0.25.
  EXPECT_EQ(loaded.SoundSettings.MusicVolume.Value(), 0);
  // A null in the file counts as a missing value and leaves the default of 1.
  EXPECT_EQ(loaded.SoundSettings.SoundsVolume.Value(), 1);
  EXPECT_TRUE(loaded.GameplaySettings.DisplayDebugInfo.Value);
  EXPECT_FALSE(loaded.GameplaySettings.AimAssist.Value);

  loaded.LayoutSettings.Elements.push_back({.Id = 3, .PositionX = 0.5f});
  ASSERT_TRUE(GamePreferences::Save(loaded));
  GamePreferences again;
  ASSERT_TRUE(GamePreferences::Load(defaults, again));
  ASSERT_NE(again.LayoutSettings.FindElement(3), nullptr);
  EXPECT_EQ(again.LayoutSettings.FindElement(3)->PositionX, 0.5f);
  // Loaded over the same defaults, so the false can only come from the saved file.
  EXPECT_FALSE(again.GameplaySettings.AimAssist.Value);

  engine::ReplaceFile(GamePreferences::kDefaultFileName, "{");
  // A broken file gives false, yet loaded isn't left with old values: it holds the defaults again,
  // with a volume of 0.5.
  EXPECT_FALSE(GamePreferences::Load(defaults, loaded));
  EXPECT_EQ(loaded.SoundSettings.MusicVolume.Value(), 0.5f);
  EXPECT_EQ(log.Count(LogLevel::Error, "Failed to load user GamePreferences"), 1);
}

TEST(GamePreferences, AFileWithOneSensitivityKeepsTheOthersAndTheirNames) {
  const engine::TemporaryFolder folder;
  GamePreferences defaults, loaded;
  engine::MergeJson(R"({"_inputSettings": {"_aimDownSightCameraSensitivitySettings": [
      {"Magnification": 1}, {"Magnification": 2, "LocalizedName": {"TableReference": "T", "TableEntryReference": 7}}]}})",
                    defaults, engine::JsonOptions::Plain());
  // The file lists one entry, which is second among the defaults. Entries are matched by
  // magnification and not by position, so entry 1 survives and entry 2 keeps its name while its
  // horizontal value becomes 3.
  engine::ReplaceFile(GamePreferences::kDefaultFileName,
                      R"({"_inputSettings": {"_aimDownSightCameraSensitivitySettings": [
                          {"Magnification": 2, "Horizontal": {"Value": 3}}]}})");
  ASSERT_TRUE(GamePreferences::Load(defaults, loaded));
  const auto sensitivity = [&](float magnification) -> const InputSettings::CameraSensitivitySettings& {
    return loaded.InputSettings.GetCameraSensitivitySettings(InputSettings::CameraType::AimDownSight, magnification);
  };
  EXPECT_EQ(sensitivity(2).Horizontal.Value(), 3);
  EXPECT_EQ(sensitivity(2).LocalizedName.TableEntryReference, 7);
  EXPECT_EQ(sensitivity(1).Magnification, 1);
}

TEST(GamePreferences, AnEmptyLayoutStandsForTheDefaultPreset) {
  const TypeResolver typeResolver;
  LayoutPresetRepository presets;
  presets.InitializeFrom(JsonAbstractionSerializer(typeResolver, JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(presets.Load(R"([{"Id": "0b0b7641-fb46-4f41-a0cd-3e47d884f836", "Elements": [{"Id": 1}]}])"));
  std::string applied;
  // Each applier adds a word, so the string shows both the values passed and the order of the
  // calls.
  const GamePreferences::Appliers appliers{
      [&](const GamePreferences&) { applied += "graphics "; }, [&](const GamePreferences&) { applied += "sound "; },
      [&](bool visible) { applied += visible ? "debug " : "no debug "; },
      [&](const LayoutSettings& layout) { applied += std::to_string(layout.Elements.size()) + " elements"; }};
  GamePreferences preferences;
  preferences.Apply(appliers, &presets);
  // The one element comes from the preset, as the preferences have no layout of their own.
  EXPECT_EQ(applied, "graphics sound no debug 1 elements");
  EXPECT_FALSE(preferences.LayoutSettings.IsValid())
      << "the layout must stay empty, so that the player gets the presets of later versions";
}

TEST(LanguageSettings, TheFirstLanguageStandsForAMissingOne) {
  ConfigVarManager vars;
  RegisterConfigVars(vars);
  vars.ResetAllToDefault();
  const engine::TemporaryFolder folder;
  const std::string packagedFolder = engine::PackagedFolder();
  // The packaged folder is a global setting. The guard is declared after the temporary folder, so
  // the old path is back before that folder goes away.
  engine::ScopeGuard restore([&] { engine::SetPackagedFolder(packagedFolder); });
  engine::SetPackagedFolder(folder.Path());
  engine::ReplaceFile("Localization/settings.json", R"({"languages": [
      {"code": "en", "culture": "en-US"}, {"code": "de", "culture": "de-DE"}, {"code": "fr", "culture": "fr-FR"}]})");
  engine::StringTables& tables = engine::StringTables::Shared();
  engine::Await(tables.Initialize());
  LogCapture log;
  LanguageSettings settings;
  // There are three languages, so index 5 is out of range.
  engine::MergeJson(R"({"_selectedLanguageValue": {"Value": 5}})", settings, engine::JsonOptions::Plain());
  EXPECT_FALSE(settings.IsValid());
  // Joins the codes of all languages switched on and the stored one: "en en" means that exactly
  // one is on and that it was saved.
  const auto selected = [&] {
    std::string codes;
    for (size_t i = 0; i < settings.Locales().size(); ++i)
      if (settings.Locales()[i].Value) codes += tables.Languages()[i].code;
    return codes + " " + engine::KeyValues::Shared().GetText("selected-locale");
  };
  settings.Apply();
  EXPECT_EQ(selected(), "en en");
  EXPECT_EQ(log.Count(LogLevel::Error, "Selected language index is out of range. Set to 0 (Count = 3)"), 2);
  settings.SwitchLocaleSetting(2);
  // Switching on the third language must switch the first one off.
  EXPECT_EQ(selected(), "fr fr");
  EXPECT_EQ(tables.Selected(), 2);

  // The system's language is taken over only at the first start.
  vars.Get("localization.support_system_locale_selector")->SetValue("true");
  engine::KeyValues::Shared().Delete("locale-initialized");
  // In the first round the mark is missing, so the language selected in the tables, 1, is taken
  // over. Apply then sets the mark, and the second round keeps the setting's own default, 0.
  for (const int expected : {1, 0}) {
    tables.Select(1);
    LanguageSettings fresh;
    fresh.Apply();
    EXPECT_EQ(fresh.SelectedLanguageValue(), expected);
  }
}

TEST(PackagedFiles, FailuresGiveTheDefault) {
  LogCapture log;
  const TypeResolver typeResolver;
  const JsonAbstractionSerializer serializer(typeResolver);
  // Starts filled, so that the empty result at the end shows that a failed read clears old
  // content.
  std::vector<int32_t> result{1};
  EXPECT_FALSE(ReadJsonStreamingAsset("no_such.json", serializer, result));
  EXPECT_EQ(log.Count(LogLevel::Error, "There is no streaming asset with name no_such.json"), 1);
  // This file exists but can't be read as a list of numbers, which gives another error than a
  // missing file.
  EXPECT_FALSE(ReadJsonStreamingAsset("project.json", serializer, result));
  EXPECT_EQ(log.Count(LogLevel::Error, "json file project.json"), 1) << log.Text();
  EXPECT_TRUE(result.empty());
}

TEST(NetworkProblems, EachProblemHasAMessageBoxWithAWayOut) {
  ConfigVarManager vars;
  RegisterConfigVars(vars);
  vars.ResetAllToDefault();
  using Types = CommonNetworkProblemEventArgs::Types;
  using Messages = NetworkProblemBox::Messages;
  std::vector<NetworkProblemBox> boxes;
  std::string calls;
  const auto show = [&](Types type, std::optional<engine::UtcTime> time = {}) {
    boxes.clear();
    CommonNetworkProblemEventArgsUtils::ShowMessageBox(
        CommonNetworkProblemEventArgs(type, time), [&](const NetworkProblemBox& box) { boxes.push_back(box); },
        [&] { calls += "exit "; }, [&] { calls += "ignore "; });
    return boxes.size();
  };
  // These three types show no box at all.
  EXPECT_EQ(show(Types::NoProblem) + show(Types::NeedReconnect) + show(Types::ApplicationError), 0u);

  const engine::UtcTime time = engine::UtcTime::FromDate(2026, 12, 24);
  ASSERT_EQ(show(Types::UpdateAvailable, time), 1u);
  EXPECT_EQ(boxes[0].Message, Messages::MaintenanceSoon);
  EXPECT_EQ(boxes[0].Time->ToUtc(), time);
  // Confirm opens the next box and so appends to boxes, which may move or destroy the function
  // while it runs. The copy keeps it alive.
  const std::function<void()> confirm = boxes[0].Confirm;
  confirm();
  ASSERT_EQ(boxes.size(), 2u);
  EXPECT_EQ(boxes[1].Message, Messages::ClientUpdateAvailable);
  EXPECT_TRUE(boxes[1].ShowCancelButton);
  // Cancelling the offered update lets the player go on, while confirming for an outdated client
  // below leads to the exit.
  boxes[1].Cancel();
  EXPECT_EQ(calls, "ignore ");

  ASSERT_EQ(show(Types::ClientOutdated), 1u);
  boxes[0].Confirm();
  EXPECT_EQ(calls, "ignore exit ");

  LogCapture log;
  // The box appears even without an end time; the gap is only logged.
  ASSERT_EQ(show(Types::Maintenance), 1u);
  EXPECT_EQ(log.Count(LogLevel::Error, "Got maintenance status without MaintenanceWillBeDoneAtUtc"), 1);
}

}  // namespace core
