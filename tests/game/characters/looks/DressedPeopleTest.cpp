// Triangle budget of every character in the most detailed outfit.

#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorDefs.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

struct Triangles
{
	std::size_t Near = 0;
	std::size_t Far = 0;

	Triangles operator+(const Triangles& inOther) const { return {Near + inOther.Near, Far + inOther.Far}; }
};

Triangles Count(const std::string& inTemplate)
{
	engine::SceneObject& object = *engine::Template::Load(inTemplate).Instantiate();
	Triangles triangles;
	for (const engine::MeshRenderer* renderer : object.GetComponentsInChildren<engine::MeshRenderer>(true))
	{
		if (renderer->Mesh() != nullptr && renderer->Holder().IsActiveSelf()) // not the hidden bag
		{
			const bool isFar = renderer->Holder().Name().ends_with("Far");
			(isFar ? triangles.Far : triangles.Near) += renderer->Mesh()->Indices().size() / 3;
		}
	}
	EXPECT_GT(triangles.Near, triangles.Far) << inTemplate;
	object.Destroy();
	return triangles;
}

// Returns the highest triangle counts of these items, separately for both levels of detail.
template <typename T>
Triangles CountMost(const std::string& inPrefix, const std::vector<T>& inThings, T inNothing)
{
	Triangles most;
	for (const T thing : inThings)
	{
		if (thing != inNothing)
		{
			const Triangles triangles = Count(inPrefix + std::string(engine::EnumName(thing)));
			most = {std::max(most.Near, triangles.Near), std::max(most.Far, triangles.Far)};
		}
	}
	return most;
}

} // namespace

TEST(DressedPeopleTest, StayWithinTheTriangleBudget)
{
	engine::WindowOptions options; // models are only loaded where something is rendered
	options.IsOffscreen = true;
	ASSERT_TRUE(engine::Window::Open(options));
	const auto check = [](const std::vector<PlayerDefs::PlayerCharacter>& inPeople,
	                      const std::vector<MaskDefs::MaskID>& inMasks,
	                      const std::vector<ArmorDefs::ArmorID>& inArmours, ArmorDefs::ArmorID inNoArmour) {
		const Triangles worn = CountMost("Characters/3PV_Mask_", inMasks, MaskDefs::MaskID::None) +
		                       CountMost("Weapons/3PV_Armor_Woman_", inArmours, inNoArmour);
		for (const PlayerDefs::PlayerCharacter person : inPeople)
		{
			const std::string name(engine::EnumName(person));
			const Triangles all = Count("Characters/3PV_Character_" + name) + worn;
			EXPECT_LE(all.Near, 4000u) << name;
			EXPECT_LE(all.Far, 1200u) << name;
		}
	};
	using enum ArmorDefs::ArmorID;
	check(PlayerDefs::CharacterListHeisters(), MaskDefs::MaskListHeisters(), ArmorDefs::ArmorListHeisters(), NoArmour);
	check(PlayerDefs::CharacterListCops(), MaskDefs::MaskListCops(), ArmorDefs::ArmorListCops(), NoArmourCop);
	engine::Window::Close();
}
