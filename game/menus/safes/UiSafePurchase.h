#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Image;
class Label;
} // namespace engine
struct CatalogItem;

// Safe in the shop, with its contents at the player's rank.
class UiSafePurchase final : public engine::Component
{
public:
	void SetSafe(const CatalogItem& inCatalog);
	void SafePurchasePressed();

	void HandleEnabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowPrice();

	engine::Ref<engine::Image> SafeImage;
	engine::Ref<engine::Label> SafeName;
	engine::Ref<engine::Label> GoldPrice;
	engine::Ref<engine::Label> RankName;
	engine::Ref<engine::Label> NormaldCardsNum;
	engine::Ref<engine::Label> RareCardsNum;
	engine::Ref<engine::Label> EpicCardsNum;
	engine::Ref<engine::Label> LegendCardsNum;
	engine::Ref<engine::SceneObject> Rare;
	engine::Ref<engine::SceneObject> Epic;
	engine::Ref<engine::SceneObject> Legend;

	int _safeId = 0;
	int _rankId = 0;
	int _gold = 0;
	SpriteLoader::RequestHolder m_RequestHolder;
};
