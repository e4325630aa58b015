#include "engine/core/ComponentType.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/weapons/bullets/BulletWithEffect.h"
#include "unused/weapons/bullets/DissolvingProjectile.h"

#include "tests/game/weapons/BulletTest.h"
#include "tests/game/weapons/ShootingRange.h"

using engine::Vector3;

namespace
{

class Skin final : public SoundParticleMaterial
{
public:
	SoundParticleTable::Material GetMaterial() const override { return SoundParticleTable::Material::Flesh; }
};
const engine::Registration<Skin> SKIN("Skin");

} // namespace

TEST_F(BulletTest, ArrowSticksToItsVictimAndDissolves)
{
	engine::Storage::Write("Arrow.material",
	                       R"(<Material Shader="Lit"><Floats><Item Name="_Cutoff" Value="0"/></Floats></Material>)");
	m_Pool = SceneObjectPool<Bullet>::CreatePool(1, {MakeTemplate("Arrow", R"(<Object name="Arrow">
		<DissolvingProjectile m_Renderer="Shaft"/><Object name="Shaft"><MeshRenderer Material="Arrow"/></Object></Object>)")});
	RunFrame();
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	HumanStatus& victim = PutHuman(Side::Team2, {0.0f, 0.0f, 5.0f});
	victim.Holder().Find("Chest")->AddComponent<Skin>();
	Bullet& arrow = Launch(shooter, {0.0f, 1.2f, 0.0f}, Vector3::Forward());
	const auto& shaft = *arrow.GetComponentInChildren<engine::Renderer>(true);
	const auto cutoff = [&shaft] { return shaft.SharedMaterial()->GetFloat("_Cutoff"); };
	RunSeconds(1.0);
	EXPECT_EQ(Lost(victim), 40.0f);
	EXPECT_NEAR(arrow.Holder().Position().Z, 4.85f, 0.05f);
	victim.Holder().SetPose({10.0f, 0.0f, 0.0f}, engine::Quaternion::FromEuler(0.0f, 90.0f, 0.0f));
	RunSeconds(0.1);
	EXPECT_LT(Distance(arrow.Holder().Position(), {9.85f, 1.2f, 0.0f}), 0.05f);
	EXPECT_EQ(cutoff(), 0.0f);
	RunSeconds(3.5);
	EXPECT_GT(cutoff(), 0.1f);
	RunSeconds(1.0);
	EXPECT_FALSE(arrow.Holder().IsActive());
	Launch(shooter, {0.0f, 1.2f, 0.0f}, Vector3::Forward());
	EXPECT_EQ(cutoff(), 0.0f) << "the next arrow is whole";
	EXPECT_TRUE(shaft.IsEnabled());
}
