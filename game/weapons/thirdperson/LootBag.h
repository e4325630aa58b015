#pragma once

#include "engine/core/Component.h"

#include <vector>

// The loot bag on a character's back.
class LootBag final : public engine::Component
{
public:
	void ShowLootBag(bool inShow);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override { ShowLootBag(false); }

private:
	std::vector<engine::Ref<engine::SceneObject>> m_LootBags;
};
