#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/widgets/Text.h"

/// A line of text that the player types. What it holds is the text of its label, which code may read and change at any
/// time. A secret one shows a star for each byte instead. A tap elsewhere ends the edit; scrolling doesn't.
class InputField : public Element, public PointerHandler {
public:
  const std::string& GetText() const { return _secret ? _hidden : _text->GetText(); }
  void SetText(std::string text);
  /// Most UTF-16 units; 0 for no limit.
  void SetLimit(int32_t units) { _limit = units; }
  bool IsSecret() const { return _secret; }
  void SetSecret(bool isSecret);

  /// The field that is being edited; the device shows its keyboard meanwhile.
  static Handle<InputField> Edited();
  bool IsFocused() const { return Edited() == this; }
  void Focus();
  void EndEdit();

  Observable<std::string>& OnChange() { return _subjectChange; }
  /// The player confirmed; the text stays.
  Observable<std::string>& OnSubmit() { return _subjectSubmit; }

  void OnPointerClick(const PointerEvent& event) override;
  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_text, _placeholder, _limit, _secret)

protected:
  void OnEnable() override { Update(); }
  void OnDisable() override { EndEdit(); }
  void Update() override;

private:
  friend class Keys;
  void Press(const std::string& key);
  void Type(std::string_view text);
  void Compose(std::string_view text);

  void ScrollToCaret();
  size_t Caret() const { return std::min(_caret, GetText().size()); }
  void Replace(size_t from, size_t to, std::string_view text);
  void Hold(std::string text);

  Handle<PlainText> _text;
  Maybe<Node> _placeholder;
  int32_t _limit = 0;
  bool _secret = false;
  std::string _hidden;    // what a secret one holds
  size_t _caret = 0;      // a byte of the text
  size_t _composing = 0;  // bytes before the caret that an input method may still change
  float _scrolled = 0;    // how far the label has moved to the left
  double _typedAt = 0;
  bool _showsCaret = false;
  Subject<std::string> _subjectChange, _subjectSubmit;
};
