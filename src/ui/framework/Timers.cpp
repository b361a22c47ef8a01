/*
 * Turns seconds into the text of a label or into a variable of a localized sentence. Each view
 * takes the time in SetTime and gets the wording from its own ConvertTime. The clock and the
 * localized view round the time first and compare it with _previousTime, so that frequent calls
 * leave the text alone until the rounded time changes. The view with one decimal keeps no such
 * state.
 */
#include "ui/framework/Timers.h"

#include <algorithm>
#include <cmath>

#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void AbstractTimerView::Describe(engine::TypeBuilder<AbstractTimerView>& t) {
  t.Base<BaseView>();
}

void Describe(engine::TypeBuilder<DigitalClockTimerView::PrecisionCheck>& t) {
  using P = DigitalClockTimerView::PrecisionCheck;
  t.Value("None", P::None).Value("Seconds", P::Seconds).Value("Centiseconds", P::Centiseconds);
}

void DigitalClockTimerView::Describe(engine::TypeBuilder<DigitalClockTimerView>& t) {
  t.Base<AbstractTimerView>();
  t.Field("_precisionCheck", &DigitalClockTimerView::_precisionCheck);
  t.Field("_prefix", &DigitalClockTimerView::_prefix);
  t.Field("_timerFormat", &DigitalClockTimerView::_timerFormat);
  t.Field("_largeTimeSupport", &DigitalClockTimerView::_largeTimeSupport);
  t.Field("_largeTimerFormat", &DigitalClockTimerView::_largeTimerFormat);
  t.Field("_largeTimeThresholdInSeconds", &DigitalClockTimerView::_largeTimeThresholdInSeconds);
  t.Field("_convertDaysToHours", &DigitalClockTimerView::_convertDaysToHours);
  t.Field("_timerLabel", &DigitalClockTimerView::_timerLabel);
}

void DigitalClockTimerView::SetTime(double seconds) {
  // This number only decides whether to write: 5.2 and 5.9 both give 5, but 520 and 590 when
  // hundredths count. The first call writes in any case, as _previousTime is still empty.
  const double time = std::floor(_precisionCheck == PrecisionCheck::Centiseconds ? seconds * 100 : seconds);
  if (_previousTime == time) return;
  _previousTime = time;
  _timerLabel->SetText(_prefix + ConvertTime(seconds));
}

std::string DigitalClockTimerView::ConvertTime(double seconds) const {
  const engine::Duration time = engine::Duration::FromSeconds(std::max(seconds, 0.0));
  const bool isLarge =
      _largeTimeSupport && !_largeTimerFormat.empty() && std::floor(seconds) >= _largeTimeThresholdInSeconds;
  std::string format = isLarge ? _largeTimerFormat : _timerFormat;
  // Only the first hh is replaced, by the hours in quotes, so that FormatDuration takes the digits
  // as plain text and not as part of the format. 93600 seconds give '26'.
  const size_t hours = _convertDaysToHours ? format.find("hh") : std::string::npos;
  if (hours != std::string::npos)
    format.replace(hours, 2, engine::Format("'{0:N0}'", static_cast<int64_t>(time.Hours())));
  return engine::FormatDuration(time, format);
}

void SecondsTimerView::Describe(engine::TypeBuilder<SecondsTimerView>& t) {
  t.Base<AbstractTimerView>();
  t.Field("_timeLabel", &SecondsTimerView::_timeLabel);
}

void SecondsTimerView::SetTime(double seconds) {
  engine::SetText(_timeLabel, ConvertTime(seconds));
}

std::string SecondsTimerView::ConvertTime(double seconds) const {
  return engine::Format("{0:F1}s", seconds);
}

void SecondsTimerLocalizedView::Describe(engine::TypeBuilder<SecondsTimerLocalizedView>& t) {
  t.Base<AbstractTimerView>();
  t.Field("_timeFormat", &SecondsTimerLocalizedView::_timeFormat);
  t.Field("_timerLocalizedText", &SecondsTimerLocalizedView::_timerLocalizedText);
}

// Called by SetTime, too: a time may be set before the object is active for the first time.
void SecondsTimerLocalizedView::Initialize() {
  engine::LocalizedText* text = _timerLocalizedText.Get();
  // The variable is made once and shared with the text, so a later Set reaches the sentence.
  // Without a text it stays null, and the next SetTime tries again.
  if (_timeVariable || !text) return;
  _timeVariable = std::make_shared<engine::StringVariable>();
  text->GetString().Variables().Set("time", _timeVariable);
}

void SecondsTimerLocalizedView::SetTime(double seconds) {
  Initialize();
  // Rounded up, 4.2 counts as 5, so a countdown doesn't show 0 before it is over.
  const double time = std::ceil(seconds);
  if (!_timeVariable || _previousTime == time) return;
  _previousTime = time;
  _timeVariable->Set(ConvertTime(time));
}

std::string SecondsTimerLocalizedView::ConvertTime(double seconds) const {
  return engine::FormatDuration(engine::Duration::FromSeconds(seconds), _timeFormat);
}

}  // namespace ui
