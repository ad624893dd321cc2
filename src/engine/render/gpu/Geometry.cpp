/*
 * Keeps triangles in GPU buffers and draws them, with or without indices and in one or many
 * instances. The constructor records the field layout in a vertex array, the setters replace
 * buffer contents, and both draw calls end in `DrawInstances`. Without a context the names stay 0,
 * and setters and draws return early.
 */
#include "engine/render/gpu/Geometry.h"

#include <epoxy/gl.h>

namespace {

GpuName MakeBuffer() {
  GLuint id;
  glGenBuffers(1, &id);
  return GpuName(id);
}

// GL ties the field to the vertex array and the GL_ARRAY_BUFFER bound at this moment, so both must
// be bound before.
void BindField(const VertexField& field, size_t stride, size_t start) {
  const auto* place = reinterpret_cast<const void*>(start + field.Offset);
  glEnableVertexAttribArray(GLuint(field.Location));
  // The plain pointer call would turn the integers into floats; this one hands the bits on
  // unchanged.
  if (field.Type == VertexField::Kind::Bits)
    return glVertexAttribIPointer(GLuint(field.Location), field.Count, GL_UNSIGNED_INT, GLsizei(stride), place);
  const GLenum type = field.Type == VertexField::Kind::Float  ? GL_FLOAT
                      : field.Type == VertexField::Kind::Byte ? GL_UNSIGNED_BYTE
                                                              : GL_UNSIGNED_SHORT;
  // Anything but floats is normalized: a byte of 255 and a short of 65535 both arrive as 1.0.
  glVertexAttribPointer(GLuint(field.Location), field.Count, type, type != GL_FLOAT, GLsizei(stride), place);
}

void Delete(const GpuName& buffer) {
  if (const GLuint id = buffer.Id()) glDeleteBuffers(1, &id);
}

}  // namespace

Geometry::Geometry(size_t vertexSize, std::span<const VertexField> vertexFields, size_t instanceSize,
                   std::span<const VertexField> instanceFields)
    : _instanceSize(instanceSize), _instanceFields(instanceFields.begin(), instanceFields.end()) {
  if (!Gpu::IsOpen()) return;
  GLuint id;
  glGenVertexArrays(1, &id);
  _array = GpuName(id);
  glBindVertexArray(id);

  _vertices = MakeBuffer();
  glBindBuffer(GL_ARRAY_BUFFER, _vertices.Id());
  for (const VertexField& field : vertexFields) BindField(field, vertexSize, 0);
  // Without instance fields no instance buffer exists, and `SetInstances` does nothing.
  if (instanceFields.empty()) return;

  _instances = MakeBuffer();
  BindInstanceFields(0);
  // Advances these fields once per instance instead of per vertex. The vertex array remembers it,
  // so `BindInstanceFields` need not repeat it.
  for (const VertexField& field : instanceFields) glVertexAttribDivisor(GLuint(field.Location), 1);
}

Geometry::~Geometry() {
  if (const GLuint id = _array.Id()) glDeleteVertexArrays(1, &id);
  for (const GpuName* buffer : {&_vertices, &_instances, &_indices}) Delete(*buffer);
}

void Geometry::BindInstanceFields(size_t firstInstance) const {
  glBindBuffer(GL_ARRAY_BUFFER, _instances.Id());
  // Moves the start of the data instead: instance 10 of 32 bytes each starts at byte 320, and a
  // field with offset 12 at 332.
  for (const VertexField& field : _instanceFields) BindField(field, _instanceSize, firstInstance * _instanceSize);
}

void Geometry::SetVertices(const void* data, size_t bytes) {
  if (!_vertices) return;
  glBindBuffer(GL_ARRAY_BUFFER, _vertices.Id());
  // Gives the buffer new storage, so the driver need not wait for draws that still read the old
  // one.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
}

void Geometry::SetInstances(const void* data, size_t bytes) {
  if (!_instances) return;
  glBindBuffer(GL_ARRAY_BUFFER, _instances.Id());
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
}

void Geometry::SetIndices(const void* data, size_t count, size_t indexSize) {
  if (!_array) return;
  _indexSize = indexSize;
  if (!_indices) _indices = MakeBuffer();
  // The index buffer's binding belongs to the vertex array. Without this line it would be attached
  // to whichever array was bound last.
  glBindVertexArray(_array.Id());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Id());
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(count * indexSize), data, GL_STREAM_DRAW);
}

void Geometry::Draw(size_t first, size_t count) const { DrawInstances(first, count, 1); }

void Geometry::DrawInstances(size_t first, size_t count, size_t instances, size_t firstInstance) const {
  if (!_array || count == 0 || instances == 0) return;
  glBindVertexArray(_array.Id());
  if (_instances) BindInstanceFields(firstInstance);  // ES 3.0 has no base instance
  if (_indices) {
    // With indices GL wants the start in bytes: `first` 6 with 16-bit indices is byte 12.
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(count), _indexSize == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(first * _indexSize), GLsizei(instances));
  } else {
    glDrawArraysInstanced(GL_TRIANGLES, GLint(first), GLsizei(count), GLsizei(instances));
  }
}
