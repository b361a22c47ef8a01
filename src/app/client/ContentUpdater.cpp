/*
 * Brings the remote content up to date behind the logo screen, then has the game's repositories
 * loaded. Catalogs hold addresses with a placeholder, which CustomInternalIdTransform replaces
 * using _contentVersionUrl; an update therefore switches that variable before it downloads, and
 * switches it back on failure. RegisterConfigVars has to run first, then MakeRemoteContent, which
 * reads the saved version. Create chooses between a real update and one that only imitates the
 * delays.
 */
#include "app/client/ContentUpdater.h"

#include <algorithm>
#include <vector>

#include "app/MetaServerApi.h"
#include "app/client/ClientGameLoop.h"
#include "core/config/ConfigVarManager.h"
#include "core/prefs/AccountPreferences.h"
#include "core/values/ClientPlatform.h"
#include "engine/assets/RemoteContent.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/EnumInfo.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/api/LoginApi.h"
#include "net/NetworkConfigVars.h"
#include "ui/lobby/LogoScreenController.h"

namespace app {

using core::Progress;
using engine::Task;
using ui::LogoScreenController;

namespace {

const engine::Logger kLog = engine::Logger::Get("ContentUpdater");

// The build writes this in front of all locations of remote content.
constexpr std::string_view kPlaceholder = "https://localhost/";

// Both variables are filled in by RegisterConfigVars, and the other functions dereference them
// without a check.
core::ConfigVar* _checkAndDownloadUpdateEnabled;
core::ConfigVar* _updateCatalogTaskDelay;
// Lies outside the classes because CustomInternalIdTransform is a plain function without an
// object. A change affects each address that is computed afterwards.
std::string _contentVersionUrl;  // of the content in use; empty for the packaged one

// Tells the service which client and which content are in use, so that it can answer whether there
// is something newer. Returns the sender's task as it is, so a failed request throws where the
// caller awaits.
Task<meta::CheckContentUpdateApi::Response> Ask(meta::IAuthServiceSender& authServiceSender) {
  auto& preferences = core::AccountPreferences::Shared();
  meta::CheckContentUpdateApi::Request request;
  request.ClientPlatform = core::GetClientPlatform();
  request.ClientVersion = engine::AppVersion();
  request.LoginId = preferences.GetLoginId();
  request.ContentVersionId = preferences.GetContentVersionId();
  return authServiceSender.Send(std::move(request));
}

// Adds up all downloads: 30 of 100 bytes and 50 of 300 give 80 of 400. An empty list gives no
// value instead of 0 of 0. The sums are floats, which aren't exact to the byte above 16,777,216,
// so they serve for display only.
std::optional<Progress> BytesOf(const std::vector<engine::ContentDownload>& downloads) {
  if (downloads.empty()) return std::nullopt;
  Progress progress;
  for (const engine::ContentDownload& download : downloads) {
    progress.Current += static_cast<float>(download.DownloadedBytes());
    progress.Target += static_cast<float>(download.TotalBytes());
  }
  return progress;
}

class BaseContentUpdater : public IClientContentUpdater, public engine::TaskOwner {
 public:
  BaseContentUpdater(ClientGameLoop& owner, LogoScreenController& logoScreen)
      : _owner(owner), _logoScreen(&logoScreen) {}

  Task<> CheckAndUpdate() override;

 protected:
  using UpdatingState = LogoScreenController::UpdatingState;

  // Returns true when there was new content, which is then ready for use.
  virtual Task<bool> Update() = 0;

  ClientGameLoop& _owner;
  const engine::Ref<LogoScreenController> _logoScreen;
};

// Downloads new content from the server that the meta services name.
class ClientContentUpdater final : public BaseContentUpdater {
 public:
  using BaseContentUpdater::BaseContentUpdater;
  // Ends the tasks here and not in the base, while the object is still complete: the running
  // coroutines use its members and overrides.
  ~ClientContentUpdater() override { EndTasks(); }

 private:
  Task<bool> Update() override;
  // Throws unless all of the new content has arrived.
  Task<> Download(engine::RemoteContent& content);
};

// Behaves as if there were new content on a server, with delays.
class OfflineClientContentUpdater final : public BaseContentUpdater {
 public:
  using BaseContentUpdater::BaseContentUpdater;
  ~OfflineClientContentUpdater() override { EndTasks(); }

 private:
  Task<bool> Update() override;
};

// Loads the repositories whether or not there was an update; isUpdated only tells the loading if
// the content is new. With updates disabled, or when the client can't log in, the service isn't
// asked at all.
Task<> BaseContentUpdater::CheckAndUpdate() {
  bool isUpdated = false;
  if (_checkAndDownloadUpdateEnabled->BoolValue() && CanLogIn()) {  // the request contains the login id
    _logoScreen->SetUpdatingState(UpdatingState::GettingInfo);
    _logoScreen->SetUpdateProgress({0, 1});
    isUpdated = co_await Update();
  }
  _logoScreen->SetUpdatingState(UpdatingState::ProcessingResources);
  // Captures a copy of the reference and not this, and tests it at each call, because the logo
  // screen may be gone while the loading still reports progress.
  std::function<void(const Progress&)> showProgress = [logoScreen = _logoScreen](const Progress& progress) {
    if (logoScreen) logoScreen->SetUpdateProgress(progress);
  };
  const Task<> loading = _owner.LoadRepositoriesAndDependencies(isUpdated, std::move(showProgress));
  co_await loading;
}

// --- Online

Task<bool> ClientContentUpdater::Update() {
  // Outside the try below: if the request itself fails, the exception reaches the logo state,
  // which shows it and begins anew. Only a failed download falls back to the old content.
  const meta::CheckContentUpdateApi::Response response =
      co_await Ask(_owner.CurrentScope().Get<meta::IAuthServiceSender>());
  // No result means that there is nothing new.
  if (!response.Result) co_return false;
  auto& content = _owner.CurrentScope().Get<engine::RemoteContent>();
  while (!content.IsCacheReady()) co_await engine::NextFrame();
  // The new address has to be in place before the download, because the catalogs are located
  // through it. Each exit before Dismiss, such as the co_return in the handler, puts the old one
  // back, so that the old content is found again.
  engine::ScopeGuard onFailure(
      [old = std::exchange(_contentVersionUrl, response.Result->ContentVersionUrl)] { _contentVersionUrl = old; });
  try {
    co_await Download(content);
  } catch (const std::exception& failure) {
    // The next start asks again, as long as the preferences name the old version.
    kLog.Error(failure, "The content can't be updated: the old one goes on to serve");
    co_return false;
  }
  // From here on the new version counts. The preferences are written only now, so that the next
  // start doesn't name content that hasn't fully arrived.
  onFailure.Dismiss();
  core::AccountPreferences::Shared().SetConventVersion(response.Result->ContentVersionId,
                                                       response.Result->ContentVersionUrl);
  // Comes after the switch, because until then a failure would still have needed the old files.
  content.RemoveUnusedFiles();
  co_return true;
}

// Goes from the catalogs to the files they need and then to the adoption of the catalogs. It
// doesn't handle errors itself: Update catches them all and keeps the old content.
Task<> ClientContentUpdater::Download(engine::RemoteContent& content) {
  kLog.Debug("Downloading update started");
  _logoScreen->SetUpdatingState(UpdatingState::UpdatingCatalogs);
  _logoScreen->SetUpdateProgress({0, 1});
  const std::vector<engine::ContentLocator> locators = co_await content.UpdateCatalogs();

  kLog.Debug("Downloading catalog update finished");
  _logoScreen->SetUpdatingState(UpdatingState::DownloadingContent);
  _logoScreen->SetUpdateProgressInBytes(Progress());
  // All downloads are started together and then polled once a frame.
  std::vector<engine::ContentDownload> downloads;
  for (const engine::ContentLocator& locator : locators)
    downloads.push_back(content.DownloadDependencies(locator.keys));
  // For an empty list all_of is true, so without changed catalogs the loop and the check below are
  // passed at once.
  while (!std::ranges::all_of(downloads, &engine::ContentDownload::IsDone)) {
    _logoScreen->SetUpdateProgressInBytes(BytesOf(downloads));
    co_await engine::NextFrame();
  }
  // A download can be done without having succeeded, hence the second test. One failed download is
  // enough to give up the update.
  if (!std::ranges::all_of(downloads, &engine::ContentDownload::IsSucceeded)) throw engine::Error("Files are missing");
  kLog.Debug("Downloading dependencies finished");
  // Last, so that the stored catalogs never refer to files that are still missing.
  if (!content.AdoptCatalogs()) throw engine::Error("The catalogs can't be stored");
}

// --- Offline

Task<bool> OfflineClientContentUpdater::Update() {
  // The answer is ignored, and the setting alone decides whether an update is imitated. A failed
  // request still throws.
  co_await Ask(_owner.CurrentScope().Get<meta::IAuthServiceSender>());
  const std::string& text = _updateCatalogTaskDelay->Value();
  if (text.empty()) co_return false;
  const std::optional<float> delay = engine::ParseFloat(text);
  // A malformed setting is logged and counts as no update, so it doesn't keep the game from
  // starting.
  if (!delay) {
    kLog.Error("Can't parse float from offline.update_catalog_task_delay");
    co_return false;
  }
  kLog.Debug("Downloading update started");
  _logoScreen->SetUpdatingState(UpdatingState::UpdatingCatalogs);
  _logoScreen->SetUpdateProgress({0, 1});
  // The delay is used twice, for the catalogs and again for the download. With the default of 2,
  // that makes 2000 milliseconds here and 2 seconds below, about 4 in all.
  const double milliseconds = *delay * 1000.0;
  co_await engine::Delay(milliseconds);

  kLog.Debug("Downloading catalog update finished");
  _logoScreen->SetUpdatingState(UpdatingState::DownloadingContent);
  constexpr float kBytesPerSecond = 100'000;
  const engine::Stopwatch stopwatch;
  // The progress is derived from the time: with a delay of 2, after half a second it shows 50,000
  // of 200,000 bytes. With 0 the body doesn't run.
  while (stopwatch.Seconds() < double{*delay}) {
    _logoScreen->SetUpdateProgressInBytes(
        Progress{static_cast<float>(stopwatch.Seconds()) * kBytesPerSecond, *delay * kBytesPerSecond});
    co_await engine::NextFrame();
  }
  kLog.Debug("Downloading dependencies finished");
  co_return true;
}

// Returns the address of a catalog's location. The placeholder in it stands for the content version in use or, without
// one, for the packaged content.
std::string CustomInternalIdTransform(const std::string& location) {
  // Other locations pass through unchanged. For the placeholder followed by folder/a.bundle, the
  // result is the version's address plus /folder/a.bundle, or just folder/a.bundle for the
  // packaged content.
  if (!location.starts_with(kPlaceholder)) return location;
  if (_contentVersionUrl.empty()) return location.substr(kPlaceholder.size());
  // Keeps the last two parts: the folder of the platform and the file.
  const size_t file = location.rfind('/');
  // The search from file - 1 finds the slash in front of the folder, and that slash stays in the
  // result. The version's address therefore has to come without one at its end, and the location
  // needs both a folder and a file after the placeholder.
  return _contentVersionUrl + location.substr(location.rfind('/', file - 1));
}

}  // namespace

void ClientContentUpdaterFactory::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_checkAndDownloadUpdateEnabled,
                         {"game.check_and_download_update_enabled", "false", "Toggle for content update feature"});
  vars.RegisterConfigVar(_updateCatalogTaskDelay,
                         {"offline.update_catalog_task_delay", "2",
                          "Emulate content downloading:\nEmpty string == Disabled\nFloat number == delay in seconds"});
}

// Returns null when updates are disabled. CheckAndUpdate reads the same variable and then doesn't
// reach the code that asks for this object.
std::unique_ptr<engine::RemoteContent> ClientContentUpdaterFactory::MakeRemoteContent() {
  if (!_checkAndDownloadUpdateEnabled->BoolValue()) return nullptr;
  // Set before the content object exists, so that its first lookups already lead to the version
  // saved by the last successful update.
  _contentVersionUrl = core::AccountPreferences::Shared().GetContentVersionUrl();
  const std::string platform(engine::EnumText(core::GetClientPlatform()));
  const std::vector<std::string> catalogs = {std::string(kPlaceholder) + platform + "/catalog.json"};
  auto content = std::make_unique<engine::RemoteContent>(engine::AssetService::Current(), catalogs);
  content->SetIdTransform(CustomInternalIdTransform);
  return content;
}

std::unique_ptr<IClientContentUpdater> ClientContentUpdaterFactory::Create(ClientGameLoop& owner,
                                                                           LogoScreenController& logoScreen) {
  if (net::NetworkConfigVars::IsMetaServerOffline())
    return std::make_unique<OfflineClientContentUpdater>(owner, logoScreen);
  return std::make_unique<ClientContentUpdater>(owner, logoScreen);
}

}  // namespace app
