#pragma once
#include <cstddef>
#include <cstdint>
#include <span>

#include "engine/render/gpu/Gpu.h"

/// One field of a vertex or instance, as a shader sees it at `Location`.
struct VertexField {
  enum class Kind { Float, Byte, Short, Bits };  ///< Byte and Short reach the shader as 0 … 1, Bits as a uint.
  int Location;
  int Count;  ///< 1 to 4 numbers.
  size_t Offset;
  Kind Type = Kind::Float;
};

/// Triangles on the GPU: vertices, optional indices, optional data for each copy that one call draws.
class Geometry {
public:
  Geometry() = default;
  Geometry(size_t vertexSize, std::span<const VertexField> vertexFields, size_t instanceSize = 0,
           std::span<const VertexField> instanceFields = {});
  ~Geometry();
  Geometry(Geometry&&) noexcept = default;
  Geometry& operator=(Geometry&&) noexcept = default;

  /// False without a display, and for what was made for an earlier one.
  bool IsValid() const { return bool(_array); }

  // Replaces everything, and is cheap enough for each frame.
  template <class T>
  void SetVertices(std::span<const T> vertices) {
    SetVertices(vertices.data(), vertices.size_bytes());
  }
  template <class T>
  void SetInstances(std::span<const T> instances) {
    SetInstances(instances.data(), instances.size_bytes());
  }
  void SetVertices(const void* data, size_t bytes);
  void SetInstances(const void* data, size_t bytes);
  void SetIndices(std::span<const uint16_t> indices) { SetIndices(indices.data(), indices.size(), sizeof(uint16_t)); }
  void SetIndices(std::span<const uint32_t> indices) { SetIndices(indices.data(), indices.size(), sizeof(uint32_t)); }

  /// Draws triangles: `count` indices, or vertices where there are no indices, from `first` on.
  void Draw(size_t first, size_t count) const;
  void DrawInstances(size_t first, size_t count, size_t instances, size_t firstInstance = 0) const;

private:
  void SetIndices(const void* data, size_t count, size_t indexSize);
  void BindInstanceFields(size_t firstInstance) const;

  GpuName _array, _vertices, _instances, _indices;
  size_t _instanceSize = 0, _indexSize = 0;
  std::vector<VertexField> _instanceFields;
};
