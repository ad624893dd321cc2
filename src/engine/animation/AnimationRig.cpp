/*
 * Applies weighted clips to the nodes and component fields below a root. Bind resolves each track
 * to a shared property and remembers its rest value; Pose then mixes the clips of each layer, lays
 * the layers over one another, decides which properties changed and writes those. Indices link
 * everything: a share names a binding, and a binding names properties, with -1 for a track that
 * found no target. What was last posed and written is kept so that unchanged values aren't written
 * again.
 */
#include "engine/animation/AnimationRig.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_set>

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

using TrackKind = ClipTrack::Kind;

namespace {
Vec4 ToVec4(Quat q) { return {q.x, q.y, q.z, q.w}; }
// The quaternion's constructor takes w first, while the vector keeps it last.
Quat ToQuat(Vec4 v) { return Quat(v.w, v.x, v.y, v.z); }

/// The same as `Euler`, in a quarter of the time.
Vec4 Turn(Vec4 degrees) {
  // Degrees to half the angle in radians, as quaternions need: 90 degrees become pi/4.
  constexpr float half = std::numbers::pi_v<float> / 360;
  float sx = std::sin(degrees.x * half), cx = std::cos(degrees.x * half);
  float sy = std::sin(degrees.y * half), cy = std::cos(degrees.y * half);
  float sz = std::sin(degrees.z * half), cz = std::cos(degrees.z * half);
  return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz,
          cy * cx * cz + sy * sx * sz};
}

// Relies on the order of the kinds: those up to Scale can be blended, and of the later ones only
// Numbers. The others take the value of one clip.
bool CanMix(TrackKind kind) { return kind <= TrackKind::Scale || kind == TrackKind::Numbers; }

int32_t WholeIn(const void* field, const FieldType& type) {
  return type.GetKind() == FieldType::Kind::Bool ? *static_cast<const bool*>(field)
                                                 : *static_cast<const int32_t*>(field);
}

void SetWhole(void* field, const FieldType& type, int32_t value) {
  if (type.GetKind() == FieldType::Kind::Bool) {
    *static_cast<bool*>(field) = value;
  } else {
    *static_cast<int32_t*>(field) = value;
  }
}

/// A misspelt name would otherwise go unnoticed. Once for each file: figures come in dozens.
void ReportMissing(const ClipTrack& track, const Node& root) {
  static std::unordered_set<std::string> reported;
  std::string name = track.Path + (track.Field.empty() ? "" : " " + track.Field);
  if (reported.insert(track.Where.substr(0, track.Where.find(':')) + ":" + name).second) {
    LogWarning(track.Where + " moves " + name + ", which " + root.Name() + " hasn't");
  }
}

float Dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

}  // namespace

// Binding the same clip again returns its old index. Properties keeps one entry for each track, in
// the same order, which Refresh and Add depend on.
int32_t AnimationRig::Bind(const Ref<AnimationClip>& clip) {
  auto known = std::ranges::find(_bindings, clip, &Binding::Clip);
  if (known != _bindings.end()) return int32_t(known - _bindings.begin());
  Binding binding{clip, {}};
  for (auto& track : clip->Tracks()) binding.Properties.push_back(FindProperty(track));
  _bindings.push_back(std::move(binding));
  return int32_t(_bindings.size()) - 1;
}

void AnimationRig::Refresh() {
  for (auto& binding : _bindings) {
    for (size_t i = 0; i < binding.Properties.size(); ++i) {
      int32_t& property = binding.Properties[i];
      // Entries that are still alive stay; lost ones and those never found are looked up again,
      // since the nodes below the root may have changed.
      if (property >= 0 && _properties[property].IsAlive()) continue;
      property = FindProperty(binding.Clip->Tracks()[i]);
      // Otherwise Pose would take unchanged shares for a finished pose and never write to the new
      // target.
      if (property >= 0) _last.clear();
    }
  }
}

int32_t AnimationRig::FindProperty(const ClipTrack& track) {
  Handle<Node> node = track.Path.empty() ? Handle<Node>(_root) : _root->Child(track.Path);
  // The path led nowhere, so it is tried as a name at any depth.
  if (!node) node = _root->Find(track.Path);
  Property found{.What = track.What, .Floats = track.Floats, .Place = node, .Type = track.Type};
  if (node && track.Component) FindField(track, found);
  if (!node || (track.Component && !found.Field)) {
    ReportMissing(track, *_root);
    return -1;
  }
  // Tracks with the same target share one property, or their clips would overwrite instead of
  // blend. It also keeps the first rest value, read before the rig moved it.
  auto known = std::ranges::find_if(_properties, [&](auto& other) {
    return other.What == found.What && other.Place == node && other.Field == found.Field && other.IsAlive();
  });
  if (known != _properties.end()) return int32_t(known - _properties.begin());
  ReadRest(found);
  _properties.push_back(std::move(found));
  return int32_t(_properties.size()) - 1;
}

/// The named class has the field, else one derived from it.
void AnimationRig::FindField(const ClipTrack& track, Property& found) {
  // The first pass accepts only the exact class; the second takes the first component with a field
  // of that name and type.
  for (bool isExact : {true, false}) {
    for (auto& component : found.Place->Components()) {
      Component& candidate = *component;
      if (isExact && typeid(candidate) != *track.Component) continue;
      auto fields = FieldsNamed(candidate, track.Field);
      if (fields.empty() || fields.back().Type != track.Type) continue;
      found.Owner = component;
      found.Field = fields.back().Value;
      return;
    }
  }
}

void AnimationRig::ReadRest(Property& property) {
  Node& node = *property.Place;
  Vec4& rest = property.Rest;
  switch (property.What) {
    case TrackKind::Position: rest = Vec4(node.LocalPosition(), 0); break;
    case TrackKind::Rotation: rest = ToVec4(node.LocalRotation()); break;
    case TrackKind::Scale: rest = Vec4(node.LocalScale(), 0); break;
    case TrackKind::Active: rest.x = node.IsSelfActive(); break;
    // Copies into the vector from x onwards, so a field may have at most four floats.
    case TrackKind::Numbers: std::copy_n(static_cast<float*>(property.Field), property.Floats, &rest.x); break;
    case TrackKind::Whole: rest.x = float(WholeIn(property.Field, *property.Type)); break;
    case TrackKind::Text: break;
  }
}

// ---- Mixing

void AnimationRig::Pose(std::span<const Share> shares) {
  if (std::ranges::equal(shares, _last)) return;
  _last.assign(shares.begin(), shares.end());
  _mixes.assign(_properties.size(), {});
  for (size_t i = 0; i < shares.size();) {
    int32_t layer = shares[i].Layer;
    float layerWeight = shares[i].LayerWeight;
    for (; i < shares.size() && shares[i].Layer == layer; ++i) Add(shares[i]);
    FinishLayer(layerWeight);
  }
  for (size_t i = 0; i < _properties.size(); ++i) Decide(_properties[i], _mixes[i]);
  // Writing a flag or a field may run code, and that may pose this rig anew.
  for (size_t i = 0; i < _properties.size(); ++i) {
    // The mark is cleared before writing, so a pose started from within doesn't repeat this write,
    // and what it writes itself is skipped here afterwards.
    if (std::exchange(_properties[i].IsDue, false)) Write(_properties[i]);
  }
}

void AnimationRig::Add(const Share& share) {
  const Binding& binding = _bindings[share.Clip];
  const ClipTrack* track = binding.Clip->Tracks().data();
  for (int32_t index : binding.Properties) {
    // Advances even for a track without a target, to stay in step with the properties.
    const ClipTrack& source = *track++;
    if (index < 0) continue;
    const Property& property = _properties[index];
    Mix& mix = _mixes[index];
    Vec4 value = source.Curve.At(share.Moment);
    if (!CanMix(property.What)) {
      // Values that can't be blended come from the heaviest clip; at equal weights the earlier
      // share wins.
      if (share.Weight > mix.GreatestWeight) {
        mix.Greatest = &source;
        mix.GreatestWeight = share.Weight;
        mix.GreatestValue = value.x;
      }
    } else if (property.What == TrackKind::Rotation) {
      value = Turn(value);
      if (source.IsRelative) value = ToVec4(ToQuat(property.Rest) * ToQuat(value));
      // A quaternion and its negative are the same turn, but adding opposite signs would cancel
      // them out.
      if (Dot(mix.Sum, value) < 0) value = -value;  // the short way round
    } else if (source.IsRelative) {
      // A relative scale multiplies and the rest adds: at rest 2, a key of 0.5 gives a scale of 1
      // but a position of 2.5.
      value = property.What == TrackKind::Scale ? property.Rest * value : property.Rest + value;
    }
    mix.Sum += value * share.Weight;
    mix.Weight += share.Weight;
  }
}

void AnimationRig::FinishLayer(float layerWeight) {
  for (size_t i = 0; i < _mixes.size(); ++i) {
    const Property& property = _properties[i];
    Mix& mix = _mixes[i];
    if (mix.Weight <= 0) continue;
    float weight = std::min(1.0f, mix.Weight) * layerWeight;
    // The layer lies over what lower layers made of the property, or over its rest value if they
    // left it alone.
    Vec4 below = mix.IsInPose ? mix.Value : property.Rest;
    if (!CanMix(property.What)) {
      // A flag, whole number or text switches at half weight. Below that the lower layer's value
      // and source stay.
      bool isDecided = weight >= 0.5f;
      mix.Value.x = isDecided ? mix.GreatestValue : below.x;
      if (isDecided || !mix.IsInPose) mix.Source = isDecided ? mix.Greatest : nullptr;
    } else if (weight >= 1) {
      mix.Value = mix.Sum;
    } else {
      if (property.What == TrackKind::Rotation && Dot(below, mix.Sum) < 0) mix.Sum = -mix.Sum;
      // Sum already holds the clip weights, so only the layer's is applied. With clip and layer
      // weight 0.5, value 8 and 4 below, it is 4 * 0.75 + 4 * 0.5 = 5.
      mix.Value = below * (1 - weight) + mix.Sum * layerWeight;
    }
    mix.IsInPose = true;
    // Cleared for the next layer, while Value stays as its base.
    mix.Sum = Vec4(0);
    mix.Weight = mix.GreatestWeight = 0;
  }
}

void AnimationRig::Decide(Property& property, const Mix& mix) {
  // A property that no clip moves any more is set back to its rest once and then left alone.
  if (!mix.IsInPose && !property.IsMoved) return;
  property.IsMoved = mix.IsInPose;
  Vec4 value = mix.IsInPose ? mix.Value : property.Rest;
  const ClipTrack* source = mix.IsInPose ? mix.Source : nullptr;
  // An equal value isn't written again, so what other code has set in the meantime stays until the
  // animated value changes.
  if (property.IsWritten && property.Written == value && property.WrittenSource == source) return;
  property.IsWritten = property.IsDue = true;
  property.Written = value;
  property.WrittenSource = source;
}

void AnimationRig::Write(const Property& property) {
  if (property.Field) return WriteField(property);
  Vec4 value = property.Written;
  Node* node = property.Place.get();
  if (!node) return;
  switch (property.What) {
    case TrackKind::Position: node->SetLocalPosition(Vec3(value)); break;
    // A weighted sum of quaternions is generally shorter than 1, so it is brought back to unit
    // length.
    case TrackKind::Rotation: node->SetLocalRotation(ToQuat(value / std::sqrt(Dot(value, value)))); break;
    case TrackKind::Scale: node->SetLocalScale(Vec3(value)); break;
    default: node->SetActive(value.x != 0); break;
  }
}

void AnimationRig::WriteField(const Property& property) {
  // Holds the component through the write and the call of FieldsChanged, which may run code that
  // lets go of it.
  Ref<Component> owner(property.Owner.get());
  if (!owner) return;
  if (property.What == TrackKind::Numbers) {
    std::copy_n(&property.Written.x, property.Floats, static_cast<float*>(property.Field));
  } else if (property.What == TrackKind::Whole) {
    SetWhole(property.Field, *property.Type, int32_t(property.Written.x));
  } else {
    // There is no rest for texts: the last one stays.
    auto* source = property.WrittenSource;
    if (!source || !SetFromText(property.Field, *property.Type, source->Texts[size_t(property.Written.x)])) return;
  }
  Guard([&] { owner->FieldsChanged(); });
}

void AnimationRig::Forget(bool alsoSteps) {
  _last.clear();
  // Blended values are always forgotten, so the next pose writes them even if equal. Flags, whole
  // numbers and texts are forgotten only on request.
  for (auto& property : _properties) property.IsWritten &= !alsoSteps && !CanMix(property.What);
}
