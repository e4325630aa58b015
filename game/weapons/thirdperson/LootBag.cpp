#include "game/weapons/thirdperson/LootBag.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<LootBag> LOOT_BAG_REGISTRATION("LootBag");
} // namespace

void LootBag::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LootBags", &LootBag::m_LootBags);
}

void LootBag::ShowLootBag(bool inShow)
{
	for (const engine::Ref<engine::SceneObject>& bag : m_LootBags)
	{
		if (bag)
		{
			bag->SetActive(inShow);
		}
	}
}
