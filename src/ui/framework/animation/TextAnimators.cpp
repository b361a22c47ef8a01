/*
 * Brings text to the screen bit by bit, in three independent ways. One types the letters of a
 * label in a coroutine, which starts over when the localized text changes. Another loads lines in
 * a coroutine, while its update starts the next line as soon as the sequence of the last one has
 * ended. The third scrolls through code: its update counts time and rebuilds the visible lines,
 * which all its instances take from one shared store.
 */
#include "ui/framework/animation/TextAnimators.h"

#include <algorithm>

#include "engine/assets/Asset.h"
#include "engine/base/Random.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Routine.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

namespace {

const engine::Logger kLog = engine::Logger::Get("LoadingCodeAnimator");

// Splits a text at any of the usual line ends. Keeps empty lines.
std::vector<std::string> SplitLines(std::string_view text) {
  // Begins with one line, so that back() exists from the start and even an empty text gives one
  // empty line. A line end at the very end adds an empty line: "a\r\nb\n" becomes "a", "b" and "".
  std::vector<std::string> lines(1);
  for (size_t i = 0; i < text.size(); ++i) {
    // Skips the first half of a pair; the second half then ends the line, so the pair counts once.
    if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') continue;
    if (text[i] == '\r' || text[i] == '\n') {
      lines.emplace_back();
    } else {
      lines.back() += text[i];
    }
  }
  return lines;
}

// The lines that loading screens show. Loaded once and never destroyed: the next loading screen uses them again.
struct Code {
  bool IsLoaded = false;
  std::vector<std::string> Lines;
};
Code& _code = *new Code();

// The lower limit keeps the loop in LoadingCodeAnimator::OnUpdate finite: it subtracts the wait
// from the elapsed time, and with a wait of 0 it would never get on.
float ClampedWait(float seconds) {
  return std::clamp(seconds, 0.001f, 1.0f);
}

}  // namespace

// --- TextAnimator

void TextAnimator::Describe(engine::TypeBuilder<TextAnimator>& t) {
  t.Base<engine::Component>();
  t.Field("_target", &TextAnimator::_target);
  t.Field("_localizedText", &TextAnimator::_localizedText);
  t.Field("_startDelay", &TextAnimator::_startDelay);
  t.Field("_delayBetweenLetters", &TextAnimator::_delayBetweenLetters);
  t.Field("_startOffset", &TextAnimator::_startOffset);
  t.Field("_loop", &TextAnimator::_loop);
}

void TextAnimator::OnEnable() {
  if (_localizedText) _localizedText->OnTextUpdated().Add(this, [this] { Restart(); });
  Restart();
}

void TextAnimator::OnDisable() {
  if (_localizedText) _localizedText->OnTextUpdated().Remove(this);
}

void TextAnimator::SkipAnimation() {
  _animation.Stop();
  if (_target) _target->SetMaxVisibleCharacters(-1);
}

void TextAnimator::Restart() {
  _animation.Stop();
  _animation = StartRoutine(Type());
}

// Shows the letters that are visible from the start, and returns their number.
int TextAnimator::ShowStart() const {
  // The offset counts from the end: with 10 letters and an offset of 3, 7 are visible and the last
  // 3 get typed. 0 shows the whole text at once; a negative offset types all of it.
  const int length = _target->CharacterCount();
  const int start = _startOffset < 0 ? 0 : std::clamp(length - _startOffset, 0, length);
  _target->SetMaxVisibleCharacters(start);
  return start;
}

// Hides the letters before the first wait, so that the full text doesn't appear for a frame, and
// measures again after it. The target is checked after each wait, since it may be gone by then.
engine::Task<> TextAnimator::Type() {
  if (!_target) co_return;
  ShowStart();
  co_await engine::NextFrame();  // the text may be set after this component was enabled
  if (!_target) co_return;
  const int start = ShowStart();
  const int length = _target->CharacterCount();
  co_await engine::Seconds(_startDelay);
  int visible = start;
  while (_target && visible <= length) {
    _target->SetMaxVisibleCharacters(visible);
    if (_loop && visible >= length) {
      visible = start;
    } else {
      // Goes on by at least one letter, but doesn't jump past the full length: with 20 letters, 18
      // visible and 4 due, the next step shows 20. The step after that gives 21, which ends the
      // loop.
      visible = std::max(visible + 1, std::min(visible + LettersPerFrame(), length));
    }
    co_await engine::Seconds(_delayBetweenLetters);
  }
}

// Returns how many letters come at once. More than one in slow frames: messages would vanish before their last words.
int TextAnimator::LettersPerFrame() const {
  // With a delay of 0.02 seconds, a frame of 0.1 seconds gives 5 letters. If the delay is longer
  // than the frame the result is 0, which Type raises to one letter. The lower limit also avoids
  // dividing by a delay of 0.
  constexpr float kFastFrame = 1.0f / 60;
  return static_cast<int>(engine::FrameClock::Get().Delta() / std::max(_delayBetweenLetters, kFastFrame));
}

// --- RandomTextAnimator

void Describe(engine::TypeBuilder<RandomTextAnimator::TextAnimation>& t) {
  using T = RandomTextAnimator::TextAnimation;
  t.Value("VisibleCharacters", T::VisibleCharacters).Value("Scramble", T::Scramble).Value("Fade", T::Fade);
}

void Describe(engine::TypeBuilder<RandomTextAnimator::ScrambleMode>& t) {
  using S = RandomTextAnimator::ScrambleMode;
  t.Value("None", S::None).Value("All", S::All).Value("Uppercase", S::Uppercase).Value("Lowercase", S::Lowercase);
  t.Value("Numerals", S::Numerals).Value("Custom", S::Custom);
}

void RandomTextAnimator::Describe(engine::TypeBuilder<RandomTextAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_localizedString", &RandomTextAnimator::_localizedString);
  t.Field("_label", &RandomTextAnimator::_label);
  t.Field("_useRandomLine", &RandomTextAnimator::_useRandomLine);
  t.Field("_useDrawAnimation", &RandomTextAnimator::_useDrawAnimation);
  t.Field("_textAnimationType", &RandomTextAnimator::_textAnimationType);
  t.Field("_drawTextTime", &RandomTextAnimator::_drawTextTime);
  t.Field("_scrambleMode", &RandomTextAnimator::_scrambleMode);
  t.Field("_scrambleChars", &RandomTextAnimator::_scrambleChars);
  t.Field("_drawTextEase", &RandomTextAnimator::_drawTextEase);
  t.Field("_textDisplayTime", &RandomTextAnimator::_textDisplayTime);
  t.Field("_hidingTime", &RandomTextAnimator::_hidingTime);
  t.Field("_hideToPosition", &RandomTextAnimator::_hideToPosition);
  t.Field("_hidingPosition", &RandomTextAnimator::_hidingPosition);
  t.Field("_hidingEase", &RandomTextAnimator::_hidingEase);
}

void RandomTextAnimator::OnEnable() {
  Clear();
  // The lines are loaded anew and may be fewer than before, so an old index could lie past the
  // end.
  _nextLine = 0;
  if (!_localizedString.IsEmpty()) _loading = Load();
}

engine::Task<> RandomTextAnimator::Load() {
  const engine::Task<> reading = engine::StringTables::Shared().Preload(_localizedString.Table());
  co_await reading;
  const std::string text = _localizedString.Text();
  // SplitLines would turn an empty text into one empty line; without lines, ShowNext leaves the
  // label empty.
  if (!text.empty()) _currentText = SplitLines(text);
}

void RandomTextAnimator::OnDisable() {
  // Comes first, so that a load still under way doesn't fill in lines after they are cleared.
  _loading.Stop();
  _currentText.clear();
  Clear();
}

void RandomTextAnimator::OnUpdate() {
  // Also true before the first line: until the lines are loaded, ShowNext just clears the label.
  if (!_sequence.IsActive()) ShowNext();
}

// Undoes what a sequence can leave behind: an alpha of 0, a limit on the letters, a moved label.
// The sequence has to be killed first, or it could write these values again. The label returns to
// the local position zero, wherever it was placed before.
void RandomTextAnimator::Clear() {
  _sequence.Kill();
  engine::Label* label = _label.Get();
  if (!label) return;
  label->SetAlpha(1);
  label->SetText("");
  label->SetMaxVisibleCharacters(-1);
  label->GetTransform().SetLocalPosition({});
}

std::string RandomTextAnimator::ScrambleCharacters() const {
  static constexpr std::string_view kUppercase = "ABCDEFGHIJKLMNOPQRSTUVWXYZ",
                                    kLowercase = "abcdefghijklmnopqrstuvwxyz";
  switch (_scrambleMode) {
    case ScrambleMode::None:
      return "";
    case ScrambleMode::All:
      return std::string(kUppercase).append(kLowercase).append(engine::kDigits);
    case ScrambleMode::Uppercase:
      return std::string(kUppercase);
    case ScrambleMode::Lowercase:
      return std::string(kLowercase);
    case ScrambleMode::Numerals:
      return std::string(engine::kDigits);
    case ScrambleMode::Custom:
      return _scrambleChars;
  }
  return "";
}

void RandomTextAnimator::ShowNext() {
  Clear();
  if (!_label || _currentText.empty()) return;
  size_t index = _nextLine;
  if (_useRandomLine)
    index = static_cast<size_t>(engine::PresentationRandom::Int(0, static_cast<int32_t>(_currentText.size())));
  // Wraps round: after index 2 of 3 lines comes 0. This counts only without random lines; those
  // are drawn independently, so the same line can come twice running.
  _nextLine = (index + 1) % _currentText.size();
  const std::string& line = _currentText[index];

  engine::Label& label = *_label;
  engine::Sequence sequence(this);
  // Has to come before the switch, because the reveal below counts the letters of this text. Each
  // animation then sets its own starting state at once, so that the finished line doesn't show
  // first.
  label.SetText(line);
  if (_useDrawAnimation) {
    switch (_textAnimationType) {
      case TextAnimation::VisibleCharacters:
        label.SetMaxVisibleCharacters(0);
        sequence.Append(engine::RevealTo(label, label.CharacterCount(), _drawTextTime).SetEase(_drawTextEase));
        break;
      case TextAnimation::Scramble:
        label.SetText("");
        sequence.Append(engine::TextTo(label, line, _drawTextTime, ScrambleCharacters()).SetEase(_drawTextEase));
        break;
      case TextAnimation::Fade:
        label.SetAlpha(0);
        sequence.Append(engine::FadeTo(label, 1, _drawTextTime).SetEase(_drawTextEase));
        break;
    }
  }
  sequence.Wait(_textDisplayTime);
  sequence.Append(engine::FadeTo(label, 0, _hidingTime).SetEase(_hidingEase));
  if (_hideToPosition) {
    engine::Transform& place = label.GetTransform();
    auto move = engine::TweenTo<engine::Vec3>(
        &place, [&place] { return place.LocalPosition(); },
        [&place](engine::Vec3 position) { place.SetLocalPosition(position); }, _hidingPosition, _hidingTime);
    // Joined rather than appended, so that the label moves while it fades; both take the hiding
    // time.
    sequence.Join(move.SetEase(_hidingEase));
  }
  _sequence = sequence.Play();
}

// --- LoadingCodeAnimator

void LoadingCodeAnimator::Describe(engine::TypeBuilder<LoadingCodeAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_codeTextAsset", &LoadingCodeAnimator::_codeTextAsset);
  t.Field("_text", &LoadingCodeAnimator::_text);
  t.Field("_maxLineVisible", &LoadingCodeAnimator::_maxLineVisible);
  t.Field("_lineShowDuration", &LoadingCodeAnimator::_lineShowDuration);
  t.Field("_lineShowDurationDeviation", &LoadingCodeAnimator::_lineShowDurationDeviation);
  t.Field("_emptyLinesBeforeRepeat", &LoadingCodeAnimator::_emptyLinesBeforeRepeat);
  t.Field("_clearOnEnable", &LoadingCodeAnimator::_clearOnEnable);
  t.Field("_startLineIndex", &LoadingCodeAnimator::_startLineIndex);
}

void LoadingCodeAnimator::OnCreate() {
  Clear();
  if (_codeTextAsset.text.empty()) {
    kLog.Error("Missing text data");
    // Without an asset there is nothing to scroll, so the updates stop as well.
    return SetEnabled(false);
  }
  if (_code.IsLoaded) return;
  _loadingSince = engine::FrameClock::Get().SinceStart();
  _loading = engine::Load<engine::TextAsset>(_codeTextAsset.text);
}

void LoadingCodeAnimator::OnEnable() {
  if (_clearOnEnable) Clear();
}

void LoadingCodeAnimator::Clear() {
  _currentTime = 0;
  _currentWait = ClampedWait(_lineShowDuration);
  _currentLine = std::max(_startLineIndex, 0);
  UpdateText();
}

void LoadingCodeAnimator::FinishLoading() {
  // Taken out of the member, so that the next update doesn't finish the same load again. After a
  // failure, nothing scrolls unless another animator loads the code.
  const auto loading = std::move(_loading);
  if (_code.IsLoaded) return;  // another animator has loaded the code meanwhile
  if (!loading.IsSucceeded()) return kLog.Error("Can't load code asset");
  _code.Lines = SplitLines(loading.Result()->Text());
  // A file that ends with a line end would otherwise show an extra empty line. There is always a
  // last line to look at, because SplitLines returns at least one.
  if (_code.Lines.back().empty()) _code.Lines.pop_back();
  _code.IsLoaded = true;
  kLog.Info("Finished loading code for transition in {Time} ms",
            static_cast<int64_t>((engine::FrameClock::Get().SinceStart() - _loadingSince) * 1000));
}

void LoadingCodeAnimator::OnUpdate() {
  if (_loading && _loading.IsDone()) FinishLoading();
  if (!_code.IsLoaded) return;
  const int before = _currentLine;
  _currentTime += engine::FrameClock::Get().Delta();
  // A slow frame can bring several lines: with a wait of 0.1 and 0.35 seconds elapsed, three lines
  // come and 0.05 seconds count towards the next. A new random wait is drawn once the rest is
  // shorter than the present wait.
  while (_currentTime > _currentWait) {
    ++_currentLine;
    // With 100 lines and 10 empty ones, 110 is still allowed and 111 starts again at 0. The size
    // is cast because an unsigned difference would wrap round while the index is below it.
    if (_currentLine - static_cast<int>(_code.Lines.size()) > _emptyLinesBeforeRepeat) _currentLine = 0;
    _currentTime -= _currentWait;
    if (_currentWait > _currentTime) {
      _currentWait = ClampedWait(_lineShowDuration + engine::PresentationRandom::Float(_lineShowDurationDeviation.x,
                                                                                       _lineShowDurationDeviation.y));
      break;
    }
  }
  if (_currentLine != before) UpdateText();
}

void LoadingCodeAnimator::UpdateText() const {
  std::string text;
  for (int i = std::max(0, _currentLine - _maxLineVisible); i < _currentLine; ++i) {
    const auto line = static_cast<size_t>(i);
    // Indices past the end still add a line break, so the code scrolls out of view before it
    // repeats. Before the code is loaded, the lines are blank.
    if (line < _code.Lines.size()) text += _code.Lines[line];
    text += '\n';
  }
  engine::SetText(_text, std::move(text));
}

}  // namespace ui
