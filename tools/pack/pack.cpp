// pack CONTENT OUTPUT: makes bundles, manifest and tables of the authored files.
#include <algorithm>
#include <cstdio>
#include <exception>
#include <iterator>

#include "config/script_table.h"
#include "pack/battle_names.h"
#include "pack/book_checks.h"
#include "pack/content_packer.h"
#include "pack/script_checks.h"
#include "pack/stage_briefs.h"

// Gives 0 when everything was packed, 1 after mistakes in the content or an exception, and 2 for a
// wrong call.
int main(int count, char** arguments) {
  if (count != 3 && count != 4) {
    std::fprintf(stderr, "usage: pack CONTENT_FOLDER OUTPUT_FOLDER [FOLDER_FOR_NEXT_TIME]\n");
    return 2;
  }
  try {
    zarn::XlsxReader::ExposeTables();
    zarn::ContentPacker packer(arguments[1], arguments[2]);
    // Without the fourth argument the path stays empty, and made sounds are not kept.
    if (count == 4) packer.waves = arguments[3];
    packer.made["GamePlay/Map/StageInfoStore/StageInfos"] = zarn::MakeStageBriefs(arguments[1]);
    zarn::BattleNames names(arguments[1]);
    // Run calls this later, so it has to be set before, and names, held by reference, has to live
    // until Run is done.
    packer.findMore = [&] {
      std::vector<zarn::ContentPacker::Mistake> mistakes = names.FindMistakes();
      // The three checks share one signature, so a further one of the same form only needs its
      // place in this list.
      for (const auto find : {&zarn::FindOilMistakes, &zarn::FindFoeMistakes, &zarn::FindScriptMistakes})
        std::ranges::move(find(arguments[1]), std::back_inserter(mistakes));
      return mistakes;
    };
    if (packer.Run()) {
      std::printf("%zu files written\n", packer.WrittenFiles());
      return 0;
    }
    for (const std::string& mistake : packer.Mistakes()) std::fprintf(stderr, "%s\n", mistake.c_str());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return 1;
}
