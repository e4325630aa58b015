// Cost of the game's object pools: an item is acquired, activated and released. Target: 5 us on one core.

#include "game/core/pools/PooledSceneObject.h"
#include "game/core/pools/SceneObjectPool.h"

#include "engine/core/Scene.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"

#include <benchmark/benchmark.h>

namespace
{

void PoolItemOutAndBack(benchmark::State& inState)
{
	const auto make = [] {
		engine::SceneObject& object = engine::SceneObject::Create("Item");
		object.AddComponent<PooledSceneObject>();
		object.AddComponent<engine::MeshRenderer>();
		object.AddComponent<engine::ParticleSystem>();
		object.AddComponent<engine::Light>();
		object.AddComponent<engine::Light>();
		return &object;
	};
	const auto pool = SceneObjectPool<PooledSceneObject>::CreatePool(10, {}, nullptr, nullptr, nullptr, make);
	for (auto _ : inState)
	{
		PooledSceneObject* item = pool->Acquire({1, 2, 3}, {});
		item->Activate();
		pool->Release(*item);
	}
	engine::Scenes::Clear();
}

BENCHMARK(PoolItemOutAndBack);

} // namespace
