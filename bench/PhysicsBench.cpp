#include "engine/core/ComponentType.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

#include <benchmark/benchmark.h>

namespace
{

using namespace engine;

constexpr int GROUND = 1; // layer mask

// A floor of 100 by 100 metres with as many boxes as a level has colliders.
void BuildLevel()
{
	Scenes::Clear();
	const auto add = [](const Vector3& inCenter, const Vector3& inSize) {
		SceneObject& object = SceneObject::Create("Box");
		object.SetPosition(inCenter);
		object.AddComponent<BoxCollider>().SetSize(inSize);
	};
	add({0, -0.5f, 0}, {100, 1, 100});
	for (int i = 0; i < 1500; ++i)
	{
		const float height = Random::Range(0.2f, 3.0f);
		add({Random::Range(-50.0f, 50.0f), height * 0.5f, Random::Range(-50.0f, 50.0f)},
		    {Random::Range(0.2f, 2.0f), height, Random::Range(0.2f, 2.0f)});
	}
}

Vector3 RandomPoint()
{
	return {Random::Range(-50.0f, 50.0f), 1.5f, Random::Range(-50.0f, 50.0f)};
}

// Eight characters with eleven hitboxes each, all of which move every frame.
class Crowd
{
public:
	Crowd()
	{
		for (int i = 0; i < 8; ++i)
		{
			SceneObject& body = SceneObject::Create("Character");
			body.SetPosition(RandomPoint());
			body.SetLayer(10);
			auto& capsule = body.AddComponent<CharacterController>();
			capsule.SetRadius(0.3f);
			capsule.SetHeight(1.8f);
			m_Capsules.push_back(&capsule);
			for (int limb = 0; limb < 11; ++limb)
			{
				SceneObject& object = SceneObject::Create("Limb", &body);
				object.SetLayer(17);
				object.AddComponent<CapsuleCollider>().SetRadius(0.1f);
				object.AddComponent<RigidBody>().SetKinematic(true);
				m_Limbs.push_back(&object);
			}
		}
	}

	void Walk()
	{
		for (CharacterController* capsule : m_Capsules)
		{
			capsule->Move({0.05f, -0.01f, 0.1f});
		}
		m_Turn += 5.0f;
		for (SceneObject* limb : m_Limbs)
		{
			limb->SetLocalEuler({m_Turn, 0, 0});
		}
	}

private:
	std::vector<CharacterController*> m_Capsules;
	std::vector<SceneObject*> m_Limbs;
	float m_Turn = 0.0f;
};

void RayCast(benchmark::State& ioState)
{
	BuildLevel();
	std::vector<Ray> rays;
	for (int i = 0; i < 1000; ++i)
	{
		const Vector3 from = RandomPoint();
		rays.push_back({from, RandomPoint() - from});
	}
	std::size_t next = 0;
	for (auto _ : ioState)
	{
		const Ray& ray = rays[next++ % rays.size()];
		benchmark::DoNotOptimize(PhysicsWorld::Raycast(ray, ray.Direction.Length(), GROUND));
	}
}
BENCHMARK(RayCast);

void SphereOverlap(benchmark::State& ioState)
{
	BuildLevel();
	for (auto _ : ioState)
	{
		benchmark::DoNotOptimize(PhysicsWorld::OverlapSphere(RandomPoint(), 0.5f, GROUND));
	}
}
BENCHMARK(SphereOverlap);

void CharacterMove(benchmark::State& ioState)
{
	BuildLevel();
	Crowd crowd;
	for (auto _ : ioState)
	{
		crowd.Walk();
	}
	ioState.SetItemsProcessed(ioState.iterations() * 8);
}
BENCHMARK(CharacterMove);

// Cost of physics in a server frame: two steps, eight characters moved, and eight ray casts.
void ServerFrame(benchmark::State& ioState)
{
	BuildLevel();
	Crowd crowd;
	for (auto _ : ioState)
	{
		crowd.Walk();
		for (int i = 0; i < 8; ++i)
		{
			benchmark::DoNotOptimize(PhysicsWorld::Raycast({RandomPoint(), {1, 0, 1}}, 20.0f, GROUND));
		}
		PhysicsWorld::Step();
		PhysicsWorld::Step();
	}
}
BENCHMARK(ServerFrame);

void FallingCrates(benchmark::State& ioState)
{
	BuildLevel();
	for (int i = 0; i < 20; ++i)
	{
		SceneObject& crate = SceneObject::Create("Crate");
		crate.SetLayer(23);
		crate.SetPosition(RandomPoint() + Vector3{0, 500, 0});
		crate.AddComponent<BoxCollider>();
		crate.AddComponent<RigidBody>().SetUsesGravity(false);
		crate.GetComponent<RigidBody>()->SetVelocity({0, 1, 0});
	}
	for (auto _ : ioState)
	{
		PhysicsWorld::Step();
	}
}
BENCHMARK(FallingCrates);

} // namespace
