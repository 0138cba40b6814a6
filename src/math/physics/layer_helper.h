/*
 * Defines the layers that sort objects for collisions, the masks that select several of them, and
 * the ids of the drawing bands. An ObjectLayer is a bit position, and a LayerMaskEx holds the bits
 * themselves; the macro at the end derives a mask from each layer. A new layer therefore needs an
 * enumerator, a declaration in LayerMaskEx and a line with EACH.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/core/marks.h"

namespace zarn {

struct LayerHelper {
  // What an object is to collisions.
  enum class ObjectLayer : int32_t {
    // These numbers are shifted into a 32-bit mask, so they have to stay below 32 and differ from
    // each other.
    Default = 0,
    TransparentFX = 1,
    IgnoreRaycast = 2,
    Water = 4,
    UI = 5,
    Solid = 10,
    Passable = 11,
    GUIInput = 12,
    GUINormal = 13,
    HitBox = 14,
    BehitBox = 15,  // attacks and what they hit
    Bounds = 16,
    ActorUI = 17,
    DebugBox = 18,
    VirtualGroundPlane = 19,  // stage objects without physics
    SceneTriggerZone = 20,
    AirWall = 21,
    ZarnLight = 22,
    Wind = 23,
  };

  // A set of object layers, as every collision query takes it.
  struct LayerMaskEx {
    // Bit n stands for layer n: Solid is 1 << 10 = 1024, Passable 2048, and both together 3072.
    int32_t m_layer = 0;

    static const LayerMaskEx Default, TransparentFX, IgnoreRaycast, Water, UI, Solid, Passable, GUIInput, GUINormal, HitBox,
        BehitBox, Bounds, ActorUI, DebugBox, VirtualGroundPlane, SceneTriggerZone, AirWall, ZarnLight, Wind;

    constexpr LayerMaskEx() = default;
    // Implicit in both directions, so masks can be joined with | and passed on as plain numbers.
    // An ObjectLayer does not convert by itself, which keeps a layer's number from being taken for
    // its mask.
    constexpr LayerMaskEx(int32_t mask) : m_layer(mask) {}
    constexpr operator int32_t() const { return m_layer; }
    PROPERTY constexpr int32_t Value() const { return m_layer; }
    constexpr void SetValue(int32_t mask) { m_layer = mask; }

    // One common layer is enough: 3072 has Solid, though it holds Passable as well. An empty mask
    // has nothing, not even another empty one.
    constexpr bool Has(LayerMaskEx other) const { return (m_layer & other.m_layer) != 0; }
    constexpr bool Equals(LayerMaskEx other) const { return m_layer == other.m_layer; }
    constexpr int32_t GetHashCode() const { return m_layer - 1307522426; }
  };

  // In which band a renderer draws: the ids that renderers take.
  enum class ESortingLayer : int32_t {
    // Ids, not ranks: CanvasLayer_1 is a smaller number than CanvasLayer_0, so comparing the
    // values does not tell which band lies in front.
    Default = 0,
    FarFullScreenEffect = 1995420619,
    FarScene = -1698336127,
    MidEffectBack = -1165139381,
    MidActor = 678496669,
    MidEffectFront = 1911069543,
    NearScene = 706311973,
    NearEffectBack = 1724131101,
    NearActor = -83467611,
    NearEffectFront = 353728761,
    NearFullScreenEffect = -1196128517,
    CanvasLayer_0 = 321675221,
    CanvasLayer_1 = -1492091863,
    CanvasLayer_2 = -115728987,
    CanvasLayer_3 = -973635899,
    CanvasLayer_4 = -2108177707,
    CanvasLayer_5 = 1251155859,
    CanvasLayer_6 = 795740199,
    CanvasLayer_7 = 539299229,
    CanvasLayer_8 = 806819965,
    CanvasLayer_9 = -2073686835,
    CanvasLayer_10 = 1153539343,
    CanvasLayer_11 = -2020844607,
    CanvasLayer_12 = -397379569,
    CanvasLayer_13 = 1667212811,
    CanvasLayer_14 = -2023855637,
    CanvasLayer_15 = -1807115115,
    CanvasLayer_16 = 1302735779,
    CanvasLayer_17 = -1481403501,
    CanvasLayer_18 = -1509504581,
    CanvasLayer_19 = 1177534047,
  };

  // By exact name; Default for others.
  struct Layers {
    static ObjectLayer GetObjectLayer(std::string_view name);
    static bool TryParseSortingLayer(std::string_view name, ESortingLayer& layer);
  };
};

// The masks are defined out here because LayerMaskEx is incomplete within its own body.
#define EACH(name) \
  inline constexpr LayerHelper::LayerMaskEx LayerHelper::LayerMaskEx::name{1 << static_cast<int>(ObjectLayer::name)};
EACH(Default)
EACH(TransparentFX)
EACH(IgnoreRaycast)
EACH(Water)
EACH(UI)
EACH(Solid)
EACH(Passable)
EACH(GUIInput)
EACH(GUINormal)
EACH(HitBox)
EACH(BehitBox)
EACH(Bounds)
EACH(ActorUI)
EACH(DebugBox)
EACH(VirtualGroundPlane)
EACH(SceneTriggerZone)
EACH(AirWall)
EACH(ZarnLight)
EACH(Wind)
#undef EACH

}  // namespace zarn
