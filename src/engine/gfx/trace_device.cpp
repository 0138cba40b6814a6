/*
 * Turns the commands given to a device into lines of text, indented by the depth of open samples,
 * and collects them until TakeLines empties the string. Draws between BeginObjects and EndObjects
 * don't get lines of their own: they gather in one line that is written at the end.
 */
#include "engine/gfx/trace_device.h"

#include "engine/core/format.h"

namespace zarn {

namespace {

std::string Describe(const PropertyValue& value) {
  if (const auto* number = std::get_if<float>(&value)) return Format("{0}", *number);
  if (const auto* v = std::get_if<Vector4>(&value)) return Format("({0}, {1}, {2}, {3})", v->x, v->y, v->z, v->w);
  // A null texture is written as "none"; matrices, which fall through to the end, are named
  // without their numbers.
  if (const auto* texture = std::get_if<Ref<Texture>>(&value)) return *texture ? (*texture)->name() : "none";
  return "matrix";
}

std::string Describe(const DeviceTarget& target) {
  return target.texture->name() + (target.load == LoadAction::DontCare ? " (new)"
                                   : target.load == LoadAction::Clear  ? " (cleared)"
                                                                       : "");
}

}  // namespace

void TraceDevice::Line(std::string_view text) { lines.append(indent * 2, ' ').append(text) += '\n'; }

void TraceDevice::OnCull(std::string_view camera, size_t seen) { Line(Format("cull {0}: {1}", camera, seen)); }
void TraceDevice::OnTemporary(PropertyId, const RenderTexture& target) {
  Line(Format("take {0} {1}x{2} {3}{4}", target.name(), target.width(), target.height(), target.format(),
              target.hasDepth() ? " depth" : ""));
}
void TraceDevice::OnRelease(PropertyId id) { Line("release " + PropertyName(id)); }
void TraceDevice::OnGlobal(PropertyId id, const PropertyValue& value) { Line(PropertyName(id) + " = " + Describe(value)); }
void TraceDevice::OnKeyword(std::string_view keyword, bool enabled) {
  Line(Format("keyword {0} {1}", keyword, enabled ? "on" : "off"));
}

void TraceDevice::BeginSample(std::string_view name) {
  Line(std::string(name) + ":");
  ++indent;
}
void TraceDevice::EndSample(std::string_view) {
  // An end without a beginning must not wrap the unsigned indent round to a huge number of spaces.
  if (indent > 0) --indent;
}

void TraceDevice::BeginObjects(std::string_view filter) {
  // Only draws are held back in this text. Other commands that come before EndObjects are written
  // at once and so stand above the line.
  objects = Format("draw {0}:", filter);
  isDrawingObjects = true;
}
void TraceDevice::EndObjects() {
  Line(objects);
  isDrawingObjects = false;
}

void TraceDevice::SetTargets(std::span<const DeviceTarget> colors, const DeviceTarget& depth) {
  std::string text = "target";
  for (const DeviceTarget& color : colors) text += " " + Describe(color);
  // A depth target that is also the first colour target isn't named twice. The test for empty
  // colors must come before colors[0].
  if (depth.texture && (colors.empty() || depth.texture != colors[0].texture)) text += " depth " + Describe(depth);
  Line(text);
}

void TraceDevice::SetViewport(RectInt pixels) {
  Line(Format("viewport {0},{1} {2}x{3}", pixels.x, pixels.y, pixels.width, pixels.height));
}

void TraceDevice::Clear(bool depth, bool color, Color) {
  Line(std::string("clear") + (color ? " color" : "") + (depth ? " depth" : ""));
}

void TraceDevice::Draw(const DrawCall& call) {
  ++drawCalls;
  Count(call);
  std::string text;
  // Joins the names with a plus: Tree and Tree become Tree+Tree. Pass 1 of Hero is then written as
  // Hero#1, while pass 0 gets no number.
  for (std::string_view name : call.names) (text += text.empty() ? "" : "+") += name;
  if (call.pass != 0) text += Format("#{0}", call.pass);
  // Within a group the shader is left out, and the text is only appended.
  if (isDrawingObjects) objects += " " + text;
  else Line(Format("draw {0} with {1}", text, call.shader->name()));
}

void TraceDevice::Copy(const Texture& from, const Ref<RenderTexture>& to) {
  Line("copy " + from.name() + " to " + to->name());
}

void TraceDevice::Submit() { Line("submit"); }

}  // namespace zarn
