#pragma once

#include "game/core/pools/PooledComponent.h"

#include <string>
#include <vector>

class HumanAnimator;
class ObjectStatus;
class RagdollSwitcher;

// Pooled AI-controlled human. Each activation is a respawn.
class PooledEnemy final : public PooledComponent
{
public:
	std::string ResourceName; // the asset that it was made from

	void Restart();
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	void HandleCreated() override;

private:
	std::vector<engine::Ref<ObjectStatus>> m_HumanStatuses;
	engine::Ref<HumanAnimator> m_Human;
	engine::Ref<RagdollSwitcher> m_RagdollSwitcher;
};
