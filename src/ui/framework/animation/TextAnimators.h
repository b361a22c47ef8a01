#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/tasks/Task.h"
#include "engine/tween/Tween.h"

namespace engine {
class Label;
class LocalizedText;
class TextAsset;
}  // namespace engine

namespace ui {

// Types the text of a label letter by letter, whenever the component is enabled or the localized text changes.
class TextAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(TextAnimator)

  bool IsAnimating() const { return !_animation.IsFinished(); }
  // Shows the whole text at once.
  void SkipAnimation();
  void Restart();

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Task<> Type();
  int ShowStart() const;
  int LettersPerFrame() const;

  engine::Ref<engine::Label> _target;
  engine::Ref<engine::LocalizedText> _localizedText;  // the text of the label, if it is localized
  float _startDelay = 0;                              // seconds, like the next field
  float _delayBetweenLetters = 0.01f;
  int _startOffset = -1;  // the number of letters at the end that are typed; -1 for all
  bool _loop = false;
  engine::Task<> _animation;
};

// Shows the lines of a text one after the other: each line appears, stays, and fades away.
class RandomTextAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(RandomTextAnimator)
  enum class TextAnimation { VisibleCharacters = 0, Scramble = 1, Fade = 2 };
  // The characters that are shown in place of the letters that aren't typed yet.
  enum class ScrambleMode { None, All, Uppercase, Lowercase, Numerals, Custom };

  void ShowNext();
  void Clear();

  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  engine::Task<> Load();
  std::string ScrambleCharacters() const;

  engine::LocalizedString _localizedString;
  engine::Ref<engine::Label> _label;
  bool _useRandomLine = true;  // otherwise, the lines come in their order
  bool _useDrawAnimation = true;
  TextAnimation _textAnimationType = TextAnimation::VisibleCharacters;
  float _drawTextTime = 0.4f;  // seconds, like all times here
  ScrambleMode _scrambleMode = ScrambleMode::None;
  std::string _scrambleChars;  // the characters for ScrambleMode::Custom
  engine::Ease _drawTextEase = engine::Ease::Linear;
  float _textDisplayTime = 0.4f;
  float _hidingTime = 0.4f;
  bool _hideToPosition = true;
  engine::Vec3 _hidingPosition = {0, -100, 0};
  engine::Ease _hidingEase = engine::Ease::OutSine;

  engine::Task<> _loading;
  std::vector<std::string> _currentText;  // the lines; empty until the text is loaded
  size_t _nextLine = 0;
  engine::Tween _sequence;
};
void Describe(engine::TypeBuilder<RandomTextAnimator::TextAnimation>& t);
void Describe(engine::TypeBuilder<RandomTextAnimator::ScrambleMode>& t);

// Lets the lines of a file run through a label, as on a console. The file is read once, and all animators that show it
// share the lines.
class LoadingCodeAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(LoadingCodeAnimator)

  // Clears the label, and begins with the first line again.
  void Clear();

  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void FinishLoading();
  void UpdateText() const;

  engine::AssetAddress _codeTextAsset;
  engine::Ref<engine::Label> _text;
  int _maxLineVisible = 60;
  float _lineShowDuration = 0.1f;                         // seconds, like the next field
  engine::Vec2 _lineShowDurationDeviation = {0.001f, 1};  // a random time in this range is added to the duration
  int _emptyLinesBeforeRepeat = 300;
  bool _clearOnEnable = false;
  int _startLineIndex = 0;

  engine::AssetHandle<engine::TextAsset> _loading;
  double _loadingSince = 0;
  float _currentTime = 0;
  float _currentWait = 0;
  int _currentLine = 0;  // the next line to show
};

}  // namespace ui
