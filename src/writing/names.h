// names.h
// What the fields of levels, roles, characters and films mean: by these words the check knows where
// to look for a name, and the writer's page says what belongs there.
#pragma once

#include "base/fields/fields.h"

namespace writing {

using base::AsWritten;
using base::Colour;
using base::Meaning;
using base::Needed;
using base::Title;
using base::Value;

// ---- Names of the same level.
inline constexpr std::string_view kSomebody =
    "A fighter or a placement is named by its id. \"uid\" is the hero, \"self\" whose event it is, "
    "\"target\" to whom it has happened: at \"hit\" who struck, at \"hited\" who was struck.";
inline constexpr Meaning kWho{"fighter"};  // an action waits until he is there
inline constexpr Meaning kPlacement{"placement"};
inline constexpr Meaning kClass{"class"};
inline constexpr Meaning kWave{"areaID"};
inline constexpr Meaning kLine{"scene line"};
inline constexpr Meaning kArea{"scene area"};
inline constexpr Meaning kStill{"stand-still timer"};
inline constexpr Meaning kCondition{"condition"};
inline constexpr Meaning kEventName{"event of that id"};
inline constexpr Meaning kChange{"change of that eventID"};
inline constexpr Meaning kFilmName{"cut-scene of that id"};
inline constexpr Meaning kEntered{"\"setMap\" into the scene"};

inline constexpr Meaning kCalled{"placement that a role calls"};

// ---- Files, and names that all share.
inline constexpr Meaning kFilm{"cut-scene"};
inline constexpr Meaning kScene{"scene"};
inline constexpr Meaning kRole{"role"};
inline constexpr Meaning kRoleAction{"role's action"};
inline constexpr Meaning kOwnAction{"action"};
inline constexpr Meaning kCharacter{"character"};
inline constexpr Meaning kParticle{"particle effect"};
inline constexpr Meaning kModel{"effect"};
inline constexpr Meaning kSound{"sound"};
inline constexpr Meaning kMusic{"music"};
inline constexpr Meaning kFile{"file"};
inline constexpr Meaning kFilter{"filter"};
inline constexpr Meaning kOverlay{"overlay"};
inline constexpr Meaning kCover{"cover"};
inline constexpr Meaning kSymbol{"library picture"};
inline constexpr Meaning kPlaceName{"place, as \"enemyCd\" or \"roleCd(master)\""};
inline constexpr Meaning kBuffer{"buffer"};
inline constexpr Meaning kSkill{"skill"};
inline constexpr Meaning kPressed{"key that a level listens for"};
inline constexpr Meaning kListed{"name in \"allAttri\" of fight.json"};
inline constexpr Meaning kAttribute{"property of a fighter"};

// ---- Numbers.
inline constexpr Meaning kFrames{"frames, 30 a second"};
inline constexpr Meaning kDegrees{"degrees"};
inline constexpr Meaning kChance{"chance, 0 to 1"};

}  // namespace writing
