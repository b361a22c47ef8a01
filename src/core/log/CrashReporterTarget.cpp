#include "core/log/CrashReporterTarget.h"

#include <string_view>
#include <utility>

#include "engine/base/Text.h"
#include "engine/services/CrashReporter.h"

namespace core {

namespace {

constexpr size_t kMaxCharacters = 10'000;

bool HasMarker(std::string_view text, std::string_view marker) {
  return text.size() > marker.size() && text.ends_with(marker);
}

void Cut(std::string& text) {
  if (text.size() <= kMaxCharacters) return;
  std::string_view rest = text;
  for (size_t i = 0; i < kMaxCharacters && !rest.empty(); ++i) engine::TakeCharacter(rest);
  text.resize(text.size() - rest.size());
}

}  // namespace

CrashReporterTarget::CrashReporterTarget(engine::ICrashReporter& crashReporter, std::function<bool()> enabled,
                                         engine::LogLayout layout)
    : _crashReporter(crashReporter), _enabled(std::move(enabled)), _layout(std::move(layout)) {}

void CrashReporterTarget::Write(const engine::LogEvent& event) {
  if (!_enabled()) return;
  if (event.level < engine::LogLevel::Error) {
    _crashReporter.Log(Render(event));
  } else if (HasMarker(event.message, "~#~")) {
    _crashReporter.Log(event.message);
    _crashReporter.ReportNonFatal("Large serverTick prediction error", {});
  } else {
    const std::string line = Render(event);
    _crashReporter.Log(line);
    if (HasMarker(event.messageTemplate, "~#0")) {
      _crashReporter.ReportNonFatal("Can't process request", {});
    } else {
      _crashReporter.ReportNonFatal(line, event.exception);
    }
  }
}

std::string CrashReporterTarget::Render(const engine::LogEvent& event) const {
  std::string line = _layout.Render(event);
  Cut(line);
  return line;
}

}  // namespace core
