#pragma once

#include "game/core/pools/PooledRigidbody.h"
#include "game/core/pools/SceneObjectPool.h"

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <memory>

namespace engine
{
class ClipPlayer;
}

// Drops one crate after the other out of a pool, then ends the program.
class CrateChute final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task DropCrates();

	engine::Template m_Crate;
	int m_CrateCount = 5;
	float m_SecondsBetween = 1.0f;
	std::shared_ptr<SceneObjectPool<PooledRigidbody>> m_Pool;
};

// Opens its door when the first crate gets there, and greets it in every language of the game.
class GreetingDoor final : public engine::Component
{
public:
	void HandleTriggerEntered(engine::Collider& inCollider) override;
	void HandleDoorOpen();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::ClipPlayer> m_Door;
	bool m_IsOpen = false;
};
