#pragma once

namespace zarn {

// Draws a pattern of single pixels and looks whether the device has shaded neighbours together. False in a
// program that doesn't draw.
bool ProbeHalfRateShading();

}  // namespace zarn
