#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/gpu/Texture.h"
#include "engine/render/world/MaterialValues.h"

/// How a surface is drawn. Renderers share materials; what only one of them changes goes into its own `MaterialValues`.
///
/// Shaders: `Toon` (two-tone shade and outline), `Unlit` and its twin `Unlit_Transparent`, `Ground` (quiet tiles),
/// `Shadow` (flat on the ground; where shadows overlap, they don't darken twice), `Glowing` (adds its light), and for
/// whole images `Custom/BlurEffect` and `Custom/InnerBlur`.
class Material : public Object {
public:
  enum class Kind { Toon, Unlit, UnlitTransparent, Glowing, Ground, Shadow, Image };

  explicit Material(std::string shader = "Toon") { SetShader(std::move(shader)); }

  /// From a file of the content folder, by its path without ending; null, with a report, where there is none. Shared
  /// while somebody holds it.
  ///
  ///   <Material shader="Toon" _RimSize="2.5" _RimColor="#FFFFFF" picture="Effect/Cloth" pictureScale="2 2"/>
  ///
  /// An attribute that begins with "_" is a value of the shader: a number, numbers between blanks, or a colour.
  static Ref<Material> Load(const std::string& path);
  const std::string& Path() const { return _path; }  ///< Empty for one made by code.

  const std::string& Shader() const { return _shader; }
  /// An unknown name is logged and drawn unlit.
  void SetShader(std::string name);
  Kind GetKind() const { return _kind; }
  bool IsToon() const { return _kind == Kind::Toon; }

  MaterialValues Values;
  Ref<Texture> Picture;  ///< White where there is none.
  Vec2 PictureScale{1, 1}, PictureOffset{0, 0};

private:
  std::string _path, _shader;
  Kind _kind = Kind::Toon;
};
