/*
 * Turns a saved blessing into a trigger node. The row for its id and quality picks the trigger's
 * id and level, and the row for the id alone adds the series and group. The node is returned
 * unattached, for the caller to add to a player.
 */
#include "app/battle/player/trigger/player_trigger_util.h"

#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "common_struct.pb.h"
#include "config/xlsx/bless_conf.h"
#include "config/xlsx/bless_quality_conf.h"
#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Ref<PlayerTriggerNode> PlayerTriggerUtilJs::NewTriggerNodeByBless(const ::STBless& bless, bool active) {
  FSP_TRACK(627, active);
  const BlessQualityConfRow quality = Xlsx::BlessQualityConf().Get(bless.id(), bless.quality());
  if (!quality) return {};
  // This row is optional, unlike the quality row: without it the node is still made, with series 0
  // and no group.
  const BlessConfRow row = Xlsx::BlessConf().Get(bless.id());
  const Ref<PlayerTriggerNode> node =
      PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(quality.TriggerId()), static_cast<int32_t>(quality.TriggerLv()));
  if (!node) return {};
  node->Source = PlayerTriggerNodeSource::Bless;
  node->Icon = Format("IconBless_{0}", bless.id());
  // Only the first series counts, even if the blessing belongs to several.
  node->Serie = row && row.Series().Count() > 0 ? static_cast<int32_t>(row.Series()[0]) : 0;
  // An inactive blessing still gets a full node, which can be shown or searched for but does not
  // fire.
  node->Inactive = !active;
  node->BlessID = static_cast<int32_t>(bless.id());
  node->Quality = static_cast<int32_t>(bless.quality());
  node->DisplayQuality = static_cast<int32_t>(quality.DisplayQuality());
  node->TriggerGroup = row ? static_cast<EPlayerTriggerGroup>(row.TriggerGroup()) : EPlayerTriggerGroup::None;
  return node;
}

}  // namespace zarn
