#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/core/any.h"
#include "engine/gfx/color.h"
#include "engine/scene/named_object.h"

namespace zarn {

enum class TextureFormat : uint8_t { RGBA32, R8, RG16, RGB565, RGB10A2, RG11B10Float, RHalf, RGBAHalf };
enum class FilterMode : uint8_t { Point, Bilinear };
enum class TextureWrapMode : uint8_t { Clamp, Repeat, Mirror };

int BytesPerPixel(TextureFormat format);

// What a device keeps of a texture, mesh or shader.
class HIDDEN DeviceCopy {
 public:
  virtual ~DeviceCopy() = default;
};

// Anything that shaders sample. The first row is the lowest one.
class Texture : public NamedObject {
 public:
  PROPERTY int width() const { return pixelWidth; }
  PROPERTY int height() const { return pixelHeight; }
  PROPERTY TextureFormat format() const { return pixelFormat; }
  FilterMode filterMode = FilterMode::Bilinear;
  TextureWrapMode wrapMode = TextureWrapMode::Clamp;

  HIDDEN mutable std::unique_ptr<DeviceCopy> deviceCopy;

 protected:
  // ArgumentError unless both are from 1 to 16384.
  Texture(int width, int height, TextureFormat format);
  void Resize(int width, int height);

 private:
  int pixelWidth, pixelHeight;
  TextureFormat pixelFormat;
};

// Pixels in memory; the device takes what has changed when it next draws with them.
class Texture2D : public Texture {
 public:
  Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32);  // transparent black
  // Of a PNG, JPEG or GIF file, of which the first picture counts. FormatError for anything else.
  HIDDEN static Own<Texture2D> Decode(std::string_view file);
  // The same for pictures that are mostly only drawn: they keep the file, a tenth of their pixels' size, and forget the
  // pixels once the device has them. Whoever reads them gets them decoded again.
  HIDDEN static Own<Texture2D> DecodeToDraw(std::string_view file);
  static Ref<Texture2D> WhiteTexture();
  static Ref<Texture2D> BlackTexture();  // opaque

  Color GetPixel(int x, int y) const;  // the nearest one, when it lies outside; formats of 8 bits
  void SetPixel(int x, int y, Color color);
  // Row by row, in the texture's format. ArgumentError when the size is wrong.
  void LoadRawTextureData(const Bytes& pixels);

  // For whoever writes many pixels: tell afterwards which ones.
  HIDDEN std::span<uint8_t> Data();
  HIDDEN std::span<const uint8_t> Data() const;
  HIDDEN void MarkChanged(int x, int y, int width, int height);
  HIDDEN void MarkChanged() { MarkChanged(0, 0, width(), height()); }

  struct HIDDEN Area {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left >= right || bottom >= top; }
  };
  HIDDEN Area TakeChanged() const;  // for the device
  HIDDEN void ForgetPixels() const;  // when the device has them

 private:
  std::string file;                   // empty unless it holds these very pixels
  mutable std::vector<uint8_t> data;  // empty while only the file has them
  mutable Area changed;
};

// A picture that is drawn into. Its content is undefined until then.
class RenderTexture : public Texture {
 public:
  RenderTexture(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat::RGBA32)
      : Texture(width, height, format), depth(depthBits) {}

  PROPERTY bool hasDepth() const { return depth > 0; }  // and a stencil

 private:
  int depth;
};

}  // namespace zarn
