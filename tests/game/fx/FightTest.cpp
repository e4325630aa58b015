// Performance of the effects of a fight with eight guns: few draw calls and no allocations on a client, no effects on a
// server.

#include "apps/scripted/FlashCounter.h"
#include "engine/core/ComponentType.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/ShadowManager.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/fx/impacts/DecalSystemManager.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/fx/weapons/SimpleObjectEmitter.h"
#include "game/net/NetworkSetUp.h"
#include "game/weapons/bullets/Bullet.h"

#include "tests/support/AllocationCount.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"
#include "tests/support/Screenshots.h"
#include "tests/support/TemplateText.h"

#include <algorithm>
#include <functional>

using engine::SceneObject;
using engine::Vector3;

namespace
{

constexpr const char* SURFACES[] = {"Concrete", "Metal", "Wood", "Glass", "Bricks", "Marble", "Paper", "Default"};
constexpr int COUNT = 8;
constexpr int FRAMES_BETWEEN_SHOTS = 3;

// Eight guns side by side, each with a wall in front of it.
class Fight
{
public:
	Fight()
	{
		PutWalls();
		engine::Template::Load("Effects/Match").Instantiate();
		SceneObject& eye = SceneObject::Create("Eye");
		eye.SetPosition({0.0f, 1.5f, -8.0f});
		eye.AddComponent<engine::Camera>();
		for (int i = 0; i < COUNT; ++i)
		{
			// Only parts of the weapon, because the rest needs a player.
			SceneObject& weapon = *engine::Template::Load("Weapons/FPV_Weapon_M16").Instantiate();
			SceneObject& port = *weapon.Find("Weapon/Port");
			SceneObject& muzzle = *engine::Template::Load("Weapons/Base/Muzzle").Instantiate();
			port.SetParent(nullptr);
			weapon.Destroy();
			port.SetPosition({Aside(i), 1.4f, -0.3f});
			muzzle.SetPosition({Aside(i), 1.4f, 0.0f});
			m_Guns.push_back({muzzle.GetComponent<MuzzleFlash>(), port.GetComponent<SimpleObjectEmitter>(),
			                  SceneObjectPool<Bullet>::CreatePool(10, {engine::Template::Load("Weapons/Bullet")})});
		}
	}

	void Run(int inFrames, bool inIsFiring)
	{
		for (int frame = 0; frame < inFrames; ++frame)
		{
			for (int i = 0; inIsFiring && i < COUNT; ++i)
			{
				if ((frame + i) % FRAMES_BETWEEN_SHOTS == 0)
				{
					Shoot(m_Guns[static_cast<std::size_t>(i)], frame);
				}
			}
			RunFrame();
			m_MostDrawCalls = std::max(m_MostDrawCalls, engine::DrawDevice::Current() != nullptr
			                                                ? engine::DrawDevice::Current()->Statistics().DrawCalls
			                                                : 0);
		}
	}

	int TakeMostDrawCalls() { return std::exchange(m_MostDrawCalls, 0); }

private:
	struct Gun
	{
		MuzzleFlash* Flash;
		SimpleObjectEmitter* Port;
		std::shared_ptr<SceneObjectPool<Bullet>> Bullets;
	};

	static float Aside(int inNumber) { return static_cast<float>(inNumber) * 2.0f - 7.0f; }

	static void PutWalls()
	{
		const std::string data = engine::Resources::DataFolder();
		for (int i = 0; i < COUNT; ++i)
		{
			const std::string text = std::string(R"(<Object name="Wall"><BoxCollider Size="1.8 3 0.2"/>
				<SoundParticleMaterial m_Material=")") +
			                         SURFACES[i] + R"("/></Object>)";
			MakeTemplate(SURFACES[i], text).Instantiate()->SetPosition({Aside(i), 1.5f, 6.0f});
		}
		engine::Resources::SetDataFolder(data);
	}

	static void Shoot(const Gun& inGun, int inNumber)
	{
		inGun.Flash->Flash();
		inGun.Port->Emit();
		Bullet* const bullet = inGun.Bullets->Acquire();
		const float up = 0.2f * static_cast<float>(inNumber % 7 - 3);
		bullet->SetBulletPosition(inGun.Flash->Holder().Position(),
		                          engine::Quaternion::LookRotation(Vector3{0.0f, up, 6.0f}.Normalized()));
		bullet->SetBulletProperties({.Speed = 200.0f, .MaxDistance = 30.0f});
		bullet->Activate();
	}

	std::vector<Gun> m_Guns;
	int m_MostDrawCalls = 0;
};

class FightTest : public ScreenshotTest
{
};

void LookForEffects(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	SceneObject& effects = *engine::Template::Load("Effects/Match").Instantiate();
	RunFrames(0.1);
	EXPECT_EQ(SoundParticleManager::Instance(), nullptr);
	EXPECT_EQ(DecalSystemManager::Instance(), nullptr);
	EXPECT_EQ(FX::Shadows::ShadowManager::Instance(), nullptr);
	EXPECT_TRUE(effects.Children().empty());
	EXPECT_EQ(engine::FindObject("Decal_Container"), nullptr) << "not even for one frame";
}

} // namespace

TEST_F(FightTest, EffectsNeedFewDrawCalls)
{
	Fight fight;
	fight.Run(2, false);
	const int before = fight.TakeMostDrawCalls();
	fight.Run(30, true);
	Keep("Fight");
	EXPECT_LE(fight.TakeMostDrawCalls() - before, 30);
}

// Otherwise the ground would cut off the smoke in a straight line.
TEST_F(FightTest, ExplosionsDissolveTowardsTheGround)
{
	SceneObject& ground = SceneObject::Create("Ground");
	ground.SetPosition({0.0f, 2.0f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({20.0f, 1.0f, 20.0f});
	const SceneObject& explosion =
	    *engine::Template::Load("Effects/Explosion").Instantiate(Vector3(0.0f, 3.5f, 0.0f), {});
	RunFrame();
	EXPECT_EQ(explosion.Find("Smoke")->GetComponent<engine::ParticleSystem>()->FloorHeight(), 2.5f);
}

// Otherwise smoke would hide the fire, depending on which one was enabled first.
TEST_F(FightTest, PartsOfAnEffectAreDrawnInTheOrderOfTheirObjects)
{
	SceneObject::Create("Eye").AddComponent<engine::Camera>();
	const auto part = [](const std::string& inName, const std::string& inColor) {
		return "<Object name=\"" + inName +
		       "\"><ParticleSystem EmissionRate=\"0\" Radius=\"0\" StartSpeed=\"0 0\" StartColor=\"" + inColor +
		       "\" EndColor=\"" + inColor + "\"><Bursts><Item Count=\"1\"/></Bursts></ParticleSystem></Object>";
	};
	const std::string data = engine::Resources::DataFolder();
	const SceneObject& effect = *MakeTemplate("Effect", "<Object name=\"Effect\">" + part("Smoke", "#000000") +
	                                                        part("Fire", "#ffffff") + "</Object>")
	                                 .Instantiate(Vector3(0.0f, 0.0f, 2.0f), {});
	engine::Resources::SetDataFolder(data);
	effect.Find("Smoke")->SetActive(false);
	effect.Find("Smoke")->SetActive(true);
	RunFrame();
	const std::size_t middle = static_cast<std::size_t>(engine::Screen::Width() * (engine::Screen::Height() + 1) / 2);
	EXPECT_GT(engine::DrawDevice::Current()->ReadFramebuffer()[middle * 4], 200);
}

TEST_F(FightTest, PlayerSeesTheirShadowOnTheGroundAfterLookingAway)
{
	SceneObject::Create("Ground").AddComponent<engine::BoxCollider>().SetSize({20.0f, 0.0f, 20.0f});
	SceneObject& player = SceneObject::Create("Player");
	player.SetPosition({0.0f, 1.0f, 0.0f}); // in a jump
	SceneObject& eye = SceneObject::Create("Eye");
	eye.SetPosition({0.0f, 2.7f, 0.0f});
	eye.AddComponent<engine::Camera>();
	SceneObject& own = *engine::Template::Load("Players/Own").Instantiate();
	SceneObject& shadow = *own.Find("Shadow");
	shadow.SetParent(&player);
	own.Destroy();

	RunSeconds(3.5);
	eye.SetRotation(engine::Quaternion::LookRotation(-Vector3::Up(), Vector3::Forward()));
	RunSeconds(0.1);
	Keep("Shadow");
	EXPECT_GT(CountColors({0.4f, 0.4f, 0.2f, 0.2f}), 10u);
	EXPECT_NEAR(shadow.Find("Blob")->Position().Y, 0.05f, 0.01f);
}

// More than three flashes a second can cause seizures.
TEST_F(FightTest, FightsBesideWallsDoNotFlashDangerously)
{
	SceneObject& eye = SceneObject::Create("Eye");
	eye.AddComponent<engine::Camera>();
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition({-0.5f, 0.0f, 3.0f}); // half a metre from the muzzle
	wall.SetRotation(engine::Quaternion::FromEuler(0.0f, 60.0f, 0.0f));
	wall.SetLocalScale({20.0f, 20.0f, 0.1f});
	auto& surface = wall.AddComponent<engine::MeshRenderer>();
	surface.SetMesh(engine::Resources::Load<engine::Mesh>("Shapes/Box"));
	surface.SetSharedMaterial(engine::Resources::Load<engine::Material>("Materials/Plain"));

	const auto place = [](const char* inTemplate, const Vector3& inPosition) -> SceneObject& {
		return *engine::Template::Load(inTemplate).Instantiate(inPosition, {});
	};
	auto& own = *place("Weapons/Base/OwnMuzzle", {0.1f, -0.1f, 0.9f}).GetComponent<MuzzleFlash>();
	own.Holder().SetLocalScale({0.25f, 0.25f, 1.0f}); // as on the heaviest weapon
	auto& other = *place("Weapons/Base/Muzzle", {0.1f, -0.1f, 1.2f}).GetComponent<MuzzleFlash>();
	struct Source
	{
		const char* Name;
		int FramesBetween;
		std::function<void()> Flash;
	};
	const Source sources[] = {
	    {"own gun", FRAMES_BETWEEN_SHOTS, [&own] { own.Flash(); }},
	    {"gun of another player", FRAMES_BETWEEN_SHOTS, [&other] { other.Flash(); }},
	    {"explosions", 5,
	     [&place] {
		     place("Effects/Explosion", {0.0f, -1.0f, 2.0f});
	     }},
	};
	for (const Source& source : sources)
	{
		FlashCounter counter;
		for (int frame = 0; frame < 30; ++frame)
		{
			if (frame % source.FramesBetween == 0)
			{
				source.Flash();
			}
			RunFrame();
			counter.Add(engine::DrawDevice::Current()->ReadFramebuffer(), engine::Screen::Width(), engine::Time::Now());
		}
		Keep(source.Name);
		EXPECT_LE(counter.Count(), FlashCounter::MAX_PER_SECOND) << source.Name;
	}
}

TEST_F(FightTest, ExplosionLightsItsSurroundingsRightAfterAThrow)
{
	engine::Template::Load("Entities/FragGrenade").Instantiate();
	RunFrame();
	const SceneObject& explosion = *engine::Template::Load("Effects/Explosion").Instantiate();
	EXPECT_TRUE(explosion.GetComponentInChildren<engine::Light>()->IsEnabled());
}

TEST(FightMemoryTest, DoesNotAllocateOnceThePoolsAreWarm)
{
	constexpr int FRAMES = 300; // bullet holes last eight seconds
	Fight fight;
	fight.Run(2 * FRAMES, true);
	std::size_t before = AllocationCount();
	fight.Run(FRAMES, true);
	const std::size_t fighting = AllocationCount() - before;
	fight.Run(FRAMES, false);
	before = AllocationCount();
	fight.Run(FRAMES, false);
	// Compared with idle frames, because those allocate a little as well.
	EXPECT_LE(fighting, AllocationCount() - before);
}

TEST(ServerEffectsTest, ServerHasNoEffects)
{
	Processes processes;
	processes.Add("server", LookForEffects);
	processes.Run();
}
