#pragma once

#include "engine/core/Component.h"
#include "engine/ui/UiColor.h"

#include <memory>
#include <string>
#include <vector>

enum class Rarity : int;
struct TokenData;

namespace engine
{
class Label;
class Sprite;
} // namespace engine

// Images, colours and sizes that the menu's widgets share. There is one per menu.
class GlobalAssets final : public engine::Component
{
public:
	using SpritePtr = std::shared_ptr<engine::Sprite>;

	// --- Grids of the loadouts and the inventory (Inv); long weapons have the big cells ---
	engine::Vector2 CellSizeBig{741.0f, 290.0f};
	engine::Vector2 CellSizeSmall{361.0f, 290.0f};
	engine::Vector2 SpacingBig{60.0f, 24.0f};
	engine::Vector2 SpacingSmall{40.0f, 24.0f};
	int PaddingSmall = 20;
	int PaddingBig = 30;
	engine::Vector2 CellSizeInvBig{742.0f, 312.0f};
	engine::Vector2 CellSizeInvSmall{361.0f, 312.0f};
	engine::Vector2 SpacingInvBig{56.0f, 24.0f};
	engine::Vector2 SpacingInvSmall{35.0f, 18.0f};

	// Returns nullptr in scenes without one.
	static GlobalAssets* Instance();

	SpritePtr GetStar(bool inIsFull) const { return inIsFull ? StarFull : StarEmpty; }
	static engine::Color GetStarColor(bool inIsFull);
	SpritePtr GetIcon(Rarity inRarity) const;
	SpritePtr GetCard(Rarity inRarity) const;
	SpritePtr GetStripe(Rarity inRarity) const;
	static std::string GetRarityName(Rarity inRarity);
	// Return nullptr for an unknown name.
	SpritePtr GetSoftCurrencyItem(const std::string& inIdName) const;
	SpritePtr GetHardCurrencyItem(const std::string& inIdName) const;

	// Writes a price, coloured by whether the player can pay it. Returns whether they can.
	bool SetGold(std::int64_t inAmount, engine::Label& outLabel) const;

	// Scale of the item's 3D model, so that all items appear equally large.
	static float GetItemScale(const TokenData& inToken);

	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	SpritePtr GetMaze(Rarity) const { return CardNormalMaze; }
	bool SetCash(std::int64_t inAmount, engine::Label& outLabel) const;

private:
	bool SetPrice(const char* inCurrency, std::int64_t inAmount, engine::Label& outLabel) const;

	SpritePtr StarEmpty;
	SpritePtr StarFull;
	engine::UiColor WealthNormalColor;
	engine::UiColor WealthNoMoneyColor = engine::Color{1.0f, 0.0f, 0.0f, 1.0f};
	SpritePtr CardNormal;
	SpritePtr CardRare;
	SpritePtr CardEpic;
	SpritePtr CardLegendary;
	SpritePtr CardNormalMaze;
	SpritePtr StripeNormal;
	SpritePtr StripeRare;
	SpritePtr StripeEpic;
	SpritePtr StripeLegendary;
	SpritePtr IconNormal;
	SpritePtr IconRare;
	SpritePtr IconEpic;
	SpritePtr IconLegendary;
	std::vector<std::string> HCNames; // IDs such as "HardCurrency_001", parallel to HCSprites
	std::vector<SpritePtr> HCSprites;
	std::vector<std::string> SCNames;
	std::vector<SpritePtr> SCSprites;

	static inline engine::Ref<GlobalAssets> _instance;
};
