#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "unused/characters/appearance/ArmorPartHolder.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(SkinnedMeshLinkerTest, ScarfUsesTheBonesOfItsWearer)
{
	MakeTemplate("Scarf", R"(<Object name="Scarf"><Object name="Head"/><Object name="Tail"/>
		<Object name="Cloth" position="3 0 0"><SkinnedRenderer RootBone="../Head"><Bones><Item>../Tail</Item><Item>../Head</Item></Bones></SkinnedRenderer></Object>
	</Object>)");
	const SceneObject& wearer = *MakeTemplate("Wearer", R"(<Object name="Wearer">
		<SkinnedMeshLinker m_SkinnedMesheRenderer="Skin"><m_SkinnedMeshes><Item m_Template="Scarf"/><Item m_Template="Hat"/></m_SkinnedMeshes></SkinnedMeshLinker>
		<Object name="Hips"><Object name="Head"/></Object>
		<Object name="Skin"><SkinnedRenderer><Bones><Item>../Hips</Item><Item>../Hips/Head</Item></Bones></SkinnedRenderer></Object>
	</Object>)")
	                                 .Instantiate();
	RunFrame();
	const SceneObject* cloth = wearer.Find("Cloth");
	ASSERT_NE(cloth, nullptr);
	EXPECT_EQ(cloth->LocalPosition(), engine::Vector3());
	auto& scarf = *cloth->GetComponent<engine::SkinnedRenderer>();
	EXPECT_EQ(scarf.RootBone(), wearer.Find("Hips/Head"));
	ASSERT_EQ(scarf.Bones().size(), 2u) << "the other bones keep their indices";
	EXPECT_FALSE(scarf.Bones()[0]) << "this character has no tail bone";
	EXPECT_EQ(scarf.Bones()[1].Get(), wearer.Find("Hips/Head"));
}

TEST(ArmorPartHolderTest, ReadsArmorPartsWithTheirBones)
{
	MakeTemplate("Helmet", R"(<Object name="Helmet"/>)");
	engine::Storage::Write("Heavy.armorparts",
	                       R"(<Armor><m_Parts><Item m_ArmorPart="Helmet" m_BoneType="Head"/></m_Parts></Armor>)");
	const auto armor = Armors::ArmorParts::ArmorPartHolder::LoadResource("Heavy");
	ASSERT_NE(armor, nullptr);
	ASSERT_EQ(armor->m_Parts.size(), 1u);
	EXPECT_EQ(armor->m_Parts[0].m_BoneType, engine::BodyBone::Head);
	EXPECT_EQ(armor->m_Parts[0].m_ArmorPart.Instantiate()->Name(), "Helmet");
	EXPECT_EQ(Armors::ArmorParts::ArmorPartHolder::LoadResource("None"), nullptr);
}
