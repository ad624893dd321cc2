/*
 * Turns the Clip elements of an XML file into clips. A child element gives either an event or one
 * track for each property among its attributes, whose text is split into keys and read by the
 * property's type. The keys wait in a list beside the tracks, entry i for track i, until the whole
 * element is read, because the curves depend on the clip's final length. A reader holds the clip
 * and keys it works on, so ReadFile makes a new one for each clip.
 */
#include "engine/animation/ClipReader.h"

#include <algorithm>

#include "engine/animation/ContentElement.h"
#include "engine/scene/Component.h"

namespace {
std::string_view Trim(std::string_view text) {
  size_t start = text.find_first_not_of(" \t\r\n");
  if (start == std::string_view::npos) return {};
  return text.substr(start, text.find_last_not_of(" \t\r\n") - start + 1);
}

/// Takes the easing from the end of a key's text; without one the key stays as it is.
std::string_view TakeEasing(std::string_view text, ClipKey& key) {
  // Only the last word can be an easing: "1 2 3 Step" leaves "1 2 3", while in "1 2 3" the last
  // word is no easing and the text stays whole. A single word is all value.
  size_t blank = text.find_last_of(" \t\r\n");
  if (blank == std::string_view::npos) return text;
  std::string_view word = text.substr(blank + 1);
  if (auto easing = MembersOf(Easing{}).Find(word)) {
    key.Reached = ClipKey::Way::Eased;
    key.Ease = Easing(*easing);
  } else if (word == "Step") {
    key.Reached = ClipKey::Way::Step;
  } else if (word != "Smooth") {
    return text;
  }
  return Trim(text.substr(0, blank));
}

using TrackKind = ClipTrack::Kind;

bool IsStepped(TrackKind kind) {
  return kind == TrackKind::Active || kind == TrackKind::Whole || kind == TrackKind::Text;
}

/// Reads a value into the numbers that stand for it. `field` is a place of the field's type for trial.
bool ReadValue(std::string_view text, ClipTrack& track, void* field, Vec4& value) {
  if (!SetFromText(field, *track.Type, text)) return false;
  switch (track.What) {
    case TrackKind::Numbers: std::copy_n(static_cast<const float*>(field), track.Floats, &value.x); return true;
    case TrackKind::Active: value.x = *static_cast<bool*>(field); return true;
    case TrackKind::Whole:
      value.x = track.Type->GetKind() == FieldType::Kind::Bool ? float(*static_cast<bool*>(field))
                                                               : float(*static_cast<int32_t*>(field));
      return true;
    case TrackKind::Text:
      // The key's number is the index of its text, 0 for the first and 1 for the next. Such tracks
      // are stepped, so the curve never gives a number between two texts.
      value.x = float(track.Texts.size());
      track.Texts.emplace_back(text);
      return true;
    default: value = Vec4(*static_cast<Vec3*>(field), 0); return true;
  }
}

std::optional<ClipKey> ReadKey(std::string_view text, ClipTrack& track, void* field) {
  ClipKey key;
  // The first colon ends the time, so the value may contain others. "0.5: 1 2 3 Step" is the value
  // 1 2 3 at 0.5 seconds, reached by a step.
  size_t colon = text.find(':');
  if (colon == std::string_view::npos || !SetFromText(&key.Time, TypeOf<float>(), Trim(text.substr(0, colon)))) {
    return std::nullopt;
  }
  std::string_view value = Trim(text.substr(colon + 1));
  // Stepped kinds keep all the rest as their value; otherwise a text that ends in a word such as
  // "Step" would lose it.
  if (IsStepped(track.What)) {
    key.Reached = ClipKey::Way::Step;
  } else {
    value = TakeEasing(value, key);
  }
  // The time is tested first, since ReadValue adds to the track's texts and a refused key must
  // leave none behind.
  if (key.Time < 0 || !ReadValue(value, track, field, key.Value)) return std::nullopt;
  return key;
}

/// What an attribute of a node's element stands for; false where a node has nothing of this name.
bool SetNodeProperty(std::string_view name, ClipTrack& track) {
  struct Property {
    std::string_view name;
    TrackKind kind;
    bool isRelative;
  };
  // "position" and "move" write the same property; only isRelative tells them apart, and likewise
  // for the other two pairs.
  static constexpr Property properties[] = {
      {"position", TrackKind::Position, false}, {"rotation", TrackKind::Rotation, false},
      {"scale", TrackKind::Scale, false},       {"move", TrackKind::Position, true},
      {"turn", TrackKind::Rotation, true},      {"stretch", TrackKind::Scale, true},
      {"active", TrackKind::Active, false}};
  auto found = std::ranges::find(properties, name, &Property::name);
  if (found == std::end(properties)) return false;
  track.What = found->kind;
  track.IsRelative = found->isRelative;
  track.Type = track.What == TrackKind::Active ? &TypeOf<bool>() : &TypeOf<Vec3>();
  return true;
}

void SetFieldType(const FieldType& type, ClipTrack& track) {
  track.Type = &type;
  track.What = TrackKind::Numbers;
  switch (type.GetKind()) {
    case FieldType::Kind::Float: track.Floats = 1; break;
    case FieldType::Kind::Vector: track.Floats = static_cast<const VectorType&>(type).Count; break;
    case FieldType::Kind::Bool:
    case FieldType::Kind::Int32:
    case FieldType::Kind::Enum: track.What = TrackKind::Whole; break;
    default:
      // A colour has no kind of its own here, so it is known by the identity of its type object.
      if (&type == &TypeOf<Color>()) {
        track.Floats = 4;
      } else {
        track.What = TrackKind::Text;
      }
  }
}
}  // namespace

std::vector<Ref<AnimationClip>> ClipReader::ReadFile(const std::string& path) {
  std::vector<Ref<AnimationClip>> clips;
  auto file = PrefabFiles::Read(path);
  if (!file) return clips;
  for (auto& element : ContentElement{*file, file->Xml.document_element()}.Children()) {
    if (element.Name() != "Clip") {
      element.Report("is no clip");
      continue;
    }
    clips.push_back(ClipReader().Read(element));
    // A clip Run in the file Hero/Moves gets the path Hero/Moves/Run.
    clips.back()->_path = path + "/" + clips.back()->_name;
  }
  return clips;
}

Ref<AnimationClip> ClipReader::Read(const ContentElement& element) {
  element.Get("name", _clip->_name);
  element.Get("loop", _clip->_isLoop);
  element.Get("length", _clip->_length);
  if (_clip->_name.empty()) element.Report("has no name");
  // Every child that isn't an Event is read as tracks. The curves come after all of them, as a
  // late event can lengthen the clip.
  for (auto& child : element.Children()) child.Name() == "Event" ? ReadEvent(child) : ReadTracks(child);
  std::ranges::stable_sort(_clip->_events, {}, &AnimationEvent::Time);
  MakeCurves();
  return _clip;
}

void ClipReader::ReadEvent(const ContentElement& element) {
  AnimationEvent event;
  element.Get("at", event.Time);
  element.Get("call", event.Function);
  element.Get("int", event.Int);
  element.Get("float", event.Float);
  element.Get("text", event.Text);
  if (event.Function.empty()) return element.Report("calls nothing");
  _clip->_events.push_back(std::move(event));
}

void ClipReader::ReadTracks(const ContentElement& element) {
  ClipTrack common;
  common.Path = element.Text("path");
  common.Where = element.Where();
  Ref<Node> place;
  Ref<Component> sample;  // tells the types of the fields, and has room to try their values
  if (element.Name() != "Node") {
    sample = TypeRegistry::Shared().Create<Component>(element.Name());
    if (!sample) return element.Report("is no component");
    place = Node::Make(std::string(element.Name()));
    place->Attach(sample);
    Component& component = *sample;
    // Through a reference, typeid gives the type of the actual component, not the base class.
    common.Component = &typeid(component);
  }
  for (auto attribute : element.Xml.attributes()) {
    std::string_view name = attribute.name();
    if (name == "path") continue;
    ClipTrack track = common;
    Vec3 place;
    // Node properties have no sample to try values on, so this local takes them; "active" puts its
    // bool there too.
    void* field = &place;
    if (sample) {
      auto fields = FieldsNamed(*sample, name);
      if (fields.empty()) {
        element.Report("has no " + std::string(name));
        continue;
      }
      field = fields.back().Value;
      track.Field = name;
      SetFieldType(*fields.back().Type, track);
    } else if (!SetNodeProperty(name, track)) {
      element.Report("has no " + std::string(name));
      continue;
    }
    ReadTrack(element, std::move(track), attribute.value(), field);
  }
}

void ClipReader::ReadTrack(const ContentElement& element, ClipTrack track, std::string_view text, void* field) {
  std::vector<ClipKey> keys;
  while (!text.empty()) {
    // Without a further bar the part reaches to the end, and the min below keeps the cut within
    // the text. A bar at the very end adds no empty key.
    size_t bar = std::min(text.find('|'), text.size());
    std::string_view part = Trim(text.substr(0, bar));
    if (auto key = ReadKey(part, track, field)) {
      keys.push_back(*key);
    } else {
      element.Report("has a key that can't be read: \"" + std::string(part) + "\"");
    }
    text.remove_prefix(std::min(bar + 1, text.size()));
  }
  // Keys and track are added together or not at all. That keeps the two lists in step and lets
  // MakeCurves use front and back without a test.
  if (keys.empty()) return;
  // Keys at the same time keep their order in the file, which decides the direction of the jump
  // between them.
  std::ranges::stable_sort(keys, {}, &ClipKey::Time);
  _keys.push_back(std::move(keys));
  _clip->_tracks.push_back(std::move(track));
}

void ClipReader::MakeCurves() {
  // Without a given length the latest key or event sets it: keys up to 1.5 and an event at 2 give
  // 2.
  if (_clip->_length <= 0) {
    for (auto& keys : _keys) _clip->_length = std::max(_clip->_length, keys.back().Time);
    for (auto& event : _clip->_events) _clip->_length = std::max(_clip->_length, event.Time);
  }
  for (size_t i = 0; i < _keys.size(); ++i) {
    auto& keys = _keys[i];
    // The curve is smoothed across the seam only if keys stand exactly at 0 and at the clip's end.
    // Otherwise it holds its outer values there, as in a clip that doesn't loop.
    bool closes = _clip->_isLoop && keys.front().Time == 0 && keys.back().Time == _clip->_length;
    _clip->_tracks[i].Curve = ClipCurve(keys, closes);
  }
}
