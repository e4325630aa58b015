// Weapon types that no item of the catalogue uses yet. Each replaces the M16 here.

#include "tests/game/player/UncommonWeaponsTest.h"
#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/OwnData.h"

#include "game/assets/bundles/ResourceLoaders.h"

// They are visible too briefly to load their textures then.
TEST(UncommonWeaponsTest, MasksAndThrownWeaponsLoadTheirTexturesWhileHidden)
{
	const std::string skin = R"(<ResourceLoader_Texture><m_ResourcesToLoad>
		<Item m_AssetBundle="Gui-TouchIcons-TouchIcons_Jump" m_Material="Materials/Held" m_PropertyName="_MainTex"/>
	</m_ResourcesToLoad></ResourceLoader_Texture>)";
	FirstPersonScene scene;
	ReplaceData("templates/Tests/Thrown.xml",
	            "<Object name=\"Thrown\"><GrenadeBullet/><Object name=\"Skin\">" + skin + "</Object></Object>");
	ReplaceData("templates/Characters/FPV_Mask_None.xml", R"(<Object name="FPV_Mask_None" active="false">
		<DummyWeaponAnimator/><WeaponController m_WeaponID="Mask"/><NoShotShooter/>)" +
	                                                          skin + "</Object>");
	PutInPlaceOfM16(R"(<GrenadeShooter m_MainAudioSource="Sound" m_Bullet="Tests/Thrown"/>)");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	RunSeconds(0.5);
	const std::vector<ResourceLoader_Texture*> loaders = engine::FindComponents<ResourceLoader_Texture>(true);
	EXPECT_GE(loaders.size(), 2u);
	for (const ResourceLoader_Texture* loader : loaders)
	{
		EXPECT_FALSE(loader->Holder().IsActive()) << loader->Holder().Name();
		EXPECT_EQ(loader->State(), ResourceLoaderCore::LoadingState::Loaded) << loader->Holder().Name();
	}
}
