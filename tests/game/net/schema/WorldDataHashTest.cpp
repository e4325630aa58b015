#include "game/net/schema/WorldDataHash.h"

#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

#include <regex>

namespace
{

struct Change
{
	const char* What;
	const char* File;
	const char* Old; // regular expression; the first match is replaced
	const char* New;
};

class WorldFormTest : public testing::Test
{
protected:
	// Returns the hash with this change, and then undoes the change.
	static std::string HashWith(const Change& inChange)
	{
		std::ifstream file(engine::Resources::DataFolder() + "/" + inChange.File);
		const std::string text((std::istreambuf_iterator<char>(file)), {});
		const std::string changed =
		    std::regex_replace(text, std::regex(inChange.Old), inChange.New, std::regex_constants::format_first_only);
		EXPECT_NE(changed, text) << inChange.What;
		ReplaceData(inChange.File, changed);
		std::string hash = WorldDataHash::Hash();
		ReplaceData(inChange.File, text);
		return hash;
	}
};

constexpr const char* MAP = "scenes/HarborBank.xml";

} // namespace

TEST_F(WorldFormTest, HashChangesWithCollidersAndNetworkEntities)
{
	const std::string before = WorldDataHash::Hash();
	for (const Change& change : std::initializer_list<Change>{
	         {"a new door", MAP, "(<Object name=\"Doors\"[^>]*>)", "$1<Object template=\"Entities/g_door_anim\"/>"},
	         {"a door elsewhere", MAP, "(template=\"Entities/g_door_glass\" position=\")", "$1-"},
	         {"a crate of another size", MAP, "(<BoxCollider[^>]* Size=\")", "$012"},
	         {"a wall that is gone", MAP, "<BoxCollider[^>]*/>", ""},
	         {"a higher fence", "templates/Level/StartFence.xml", "Size=\"4 4", "Size=\"4 5"},
	         {"another state", "templates/Entities/g_drill.xml", "B_SceneObject", "B_VanState"},
	         {"a player of another height", "templates/Players/Body.xml", "Height=\"", "Height=\"1"},
	     })
	{
		EXPECT_NE(HashWith(change), before) << change.What;
	}
	EXPECT_EQ(WorldDataHash::Hash(), before);
}

TEST_F(WorldFormTest, HashIgnoresLooksAndSounds)
{
	const std::string before = WorldDataHash::Hash();
	for (const Change& change : std::initializer_list<Change>{
	         {"new light", MAP, "Lightmap=\"0\"", "Lightmap=\"1\""},
	         {"another sun", MAP, "<Light Kind=\"Directional\"", "<Light Kind=\"Directional\" Range=\"9\""},
	         {"a picture on the wall", MAP, "(<Object name=\"Areas\">)",
	          "$1<Object position=\"1 2 3\"><MeshRenderer Mesh=\"Shapes/Quad\"/></Object>"},
	         {"a lamp on a door", MAP, "(template=\"Entities/g_door_glass\"[^>]*)/>",
	          "$1><Object name=\"Left\"><Light Kind=\"Point\"/></Object></Object>"},
	         {"a siren elsewhere", MAP, "(<Object name=\"Siren\" position=\")", "$1-"},
	         {"another ground", MAP, "m_Material=\"[A-Za-z]*\"", "m_Material=\"Grass\""},
	         {"a slower drill", "templates/Entities/g_drill.xml", "m_TimeToDrill=\"", "m_TimeToDrill=\"1"},
	         {"line ends", MAP, "\n", "\r\n"},
	         {"a remark", "templates/Entities/g_drill.xml", "^", "<!-- It drills. -->"},
	     })
	{
		EXPECT_EQ(HashWith(change), before) << change.What;
	}
}
