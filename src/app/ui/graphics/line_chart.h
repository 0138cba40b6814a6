#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/gfx/sprite.h"
#include "engine/ui/events/pointer_event.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa::UI {

// A filled band between two curves, or a thick line along one. Values are parts of the height.
class LineChart : public Graphic {
 public:
  bool isline = false;
  float width = 0.02f;  // of the line
  List<Vector3> downPointPos, upPointPos;
  std::string SpritePath, SpriteName;  // loaded when no sprite is set

  SAVED PROPERTY Ref<Sprite> sprite() const;
  void SetSprite(Ref<Sprite> sprite);
  void SetPolygonVertexPos(const List<float>& upper, const List<float>& lower);
  void SetLineVertexPos(const List<float>& values, float thickness);

  PROPERTY Ref<Texture> mainTexture() const override;
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;

 private:
  List<Vector3> PointsOf(const List<float>& values) const;
  void PlaceMarkers() const;  // the children, on the upper edge

  mutable Ref<Sprite> mSprite;
};

// The same for a vertical bar over the column that a pointer is in, with a panel that moves along.
class LocationLine : public Graphic {
 public:
  float dragOffset = 0;  // of the panel, from the pointer
  float width = 0;       // of the bar
  UNSAVED int32_t step = -1;  // the column
  UNSAVED float dw = 0;       // how wide one is
  UNSAVED float lineX = 0;
  UNSAVED bool draw = false;
  Event<int32_t> OnPress, OnDrag, OnRelease;  // with the column

  SAVED PROPERTY Ref<Sprite> texture() const { return m_sprite; }
  void SetTexture(Ref<Sprite> sprite);

  PROPERTY Ref<Texture> mainTexture() const override;
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
  HIDDEN void Start() override;

 private:
  void Press(Ptr<UIEvent> event);
  void Drag(Ptr<UIEvent> event);
  void Release(Ptr<UIEvent> event);
  void MovePanel(Vector2 point) const;
  void MoveBar(int32_t column);

  Ref<Sprite> m_sprite;
  Ptr<RectTransform> _dragDetail;  // its first child
};

// Shows up to two series of values, one upon the other, as areas with lines along them.
class LineChartController : public Component {
 public:
  float width = 0;             // of the lines
  float detailOffset = 0;      // see LocationLine
  float locationLineWidth = 0;
  List<Ref<Sprite>> bgImg, lineImg;  // in turn

  PROPERTY Ptr<LocationLine> locationLine();
  PROPERTY int32_t dataLenth() const { return datas.Count(); }
  void SetData(const List<float>& first, const List<float>& second = {});
  void OnPress(Delegate<void(int32_t)> callback);
  void OnDrag(Delegate<void(int32_t)> callback);
  void OnRelease(Delegate<void(int32_t)> callback);

 private:
  void DrawLineChart();

  Ptr<LocationLine> _locationLine;
  List<List<float>> datas;
};

}  // namespace zarn::Moxa::UI
