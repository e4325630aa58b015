// Guns in the hands of others, which have three levels of detail.

#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <gtest/gtest.h>

TEST(HeldGunTest, KeepsItsSkinAndTheTriangleBudgetFarAway)
{
	engine::WindowOptions options; // models are only loaded where something is rendered
	options.IsOffscreen = true;
	ASSERT_TRUE(engine::Window::Open(options));
	for (const WeaponDefs::WeaponSlot slot : {WeaponDefs::WeaponSlot::Big, WeaponDefs::WeaponSlot::Small})
	{
		for (const WeaponDefs::WeaponID weapon : WeaponDefs::GetAllWeaponsBySlot(slot))
		{
			const std::string name(engine::EnumName(weapon));
			SCOPED_TRACE(name);
			engine::SceneObject& gun = *engine::Template::Load("Weapons/3PV_Weapon_" + name).Instantiate();
			EquipSkin::SetSkinMaterial(&gun, 2);
			const auto* group = gun.GetComponent<engine::LodGroup>();
			ASSERT_NE(group, nullptr);
			std::size_t most = 4000;
			for (const engine::LodGroup::Level& level : group->Levels())
			{
				ASSERT_EQ(level.Renderers.size(), 1u);
				const auto& model = dynamic_cast<const engine::MeshRenderer&>(*level.Renderers.front());
				EXPECT_EQ(model.SharedMaterial()->Name(), "Weapon_2");
				EXPECT_LE(model.Mesh()->Indices().size() / 3, most);
				most = 800;
			}
			gun.Destroy();
		}
	}
	engine::Window::Close();
}
