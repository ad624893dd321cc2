#pragma once
#include "engine/core/Task.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"

/// A card that the device, not the game, shows above everything: an advert, a question of the store. The game below
/// gets no touches meanwhile. The back key says no.
class DeviceSheet : public Component {
public:
  enum class Answer { Yes, No, TimeOver };
  struct Reply {
    DeviceSheet::Answer Answer;
    std::vector<std::string> Entries;  ///< What the player typed, field by field.
  };

  /// Shows the prefab until the player answers or these real seconds are over; 0 waits as long as it takes. The text
  /// stands in the first field, where there are any. Ends as `Cancelled` where there is no such prefab, or the sheet is
  /// destroyed.
  static Task<Reply> AskAsync(std::string prefab, std::string text = "", float seconds = 0);

  FIELDS(_text, _time, _entries, _show, _yes, _no)

protected:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

private:
  Maybe<Text> _text;
  Maybe<Image> _time;  // fills up
  List<Handle<InputField>> _entries;
  Maybe<Button> _show;  // shows the last entry, which is secret, and hides it again
  Maybe<Button> _yes;
  Handle<Button> _no;
  float _seconds = 0;
  double _begin = 0;
  Completion<Answer> _answer;
};
