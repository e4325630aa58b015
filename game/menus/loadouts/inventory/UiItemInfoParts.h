#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"
#include "engine/tween/Tween.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/player/PlayerRecords.h"

#include <array>
#include <map>
#include <optional>
#include <string>

namespace engine
{
class Image;
class Label;
class ParticleSystem;
class RawImage;
class UiRect;
} // namespace engine

// What the next level of an item costs.
struct UpgradePrice
{
	int Cards = 0;
	std::int64_t Cash = 0;

	// Returns std::nullopt at the highest level.
	static std::optional<UpgradePrice> Of(const TokenData& inToken, int inPresentLevel);
};

// Upgrade panel: the player's cards for the next level, and its price.
class UiItemInfoButtons final : public engine::Component
{
public:
	// inOwned is nullptr if the player doesn't own the item.
	void LoadItemInfoButtons(const TokenData& inToken, const InventoryItem* inOwned);
	void PlayUpgradeFX();
	void StopUpgradeFX();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> UpgradeArea;
	engine::Ref<engine::Image> CardsFill;
	engine::Ref<engine::SceneObject> CardsFull;
	engine::Ref<engine::SceneObject> CardMaxLvl;
	engine::Ref<engine::Label> CardsNum;
	engine::Ref<engine::Label> CashCostActive;
	engine::Ref<engine::Label> CashCostDisabled;
	engine::Ref<engine::SceneObject> UpgradeEnabled;
	engine::Ref<engine::SceneObject> UpgradeDisabled;
	engine::Ref<engine::SceneObject> MaxLevel;
	engine::Ref<engine::ParticleSystem> m_InventoryUpgrade;
	std::string _upgradeSound;
	bool _isCharacter = false; // its upgrade sound is speech
};

// Name, rarity, level and card of an item.
class UiItemInfoDescription final : public engine::Component
{
public:
	void LoadDescription(const TokenDataPtr& inToken, const InventoryItem* inOwned);

	void HandleEnabled() override;
	void HandleDisabled() override { _itemToken = nullptr; }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowPicture(engine::Ref<engine::RawImage> outImage, std::string inPath,
	                         SpriteLoader::RequestHolder outHolder);

	engine::Ref<engine::Label> Name;
	engine::Ref<engine::Label> Level;
	engine::Ref<engine::Label> Rarity;
	engine::Ref<engine::Label> Line1;
	engine::Ref<engine::Image> CardImage;
	engine::Ref<engine::RawImage> IconSecondary;
	engine::Ref<engine::RawImage> IconPrimary;
	engine::Ref<engine::RawImage> IconGeneric;
	engine::Ref<engine::RawImage> IconBig; // optional; these show the large image
	engine::Ref<engine::RawImage> IconBigInfo;
	engine::Ref<engine::Label> ItemCardName;
	engine::Ref<engine::Label> ItemCardCategory;
	TokenDataPtr _itemToken; // item whose images load when enabled
	std::array<SpriteLoader::RequestHolder, 3> m_RequestHolders;
	std::map<const engine::RawImage*, engine::Vector2> m_MaxImageSizes; // maximum size of each image
};

// A character's preferred ability.
class UiItemInfoCharIcons final : public engine::Component
{
public:
	void SetIcons(const TokenDataPtr& inToken);
	void LoadIcons();

	void HandleEnabled() override { LoadIcons(); }
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Icons;
	engine::Ref<engine::RawImage> IconSkill;
	engine::Ref<engine::Label> SkillText;
	TokenDataPtr _itemToken;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// Progress bar: the player's cards for an item's next level.
class UiUpgradeBar final : public engine::Component
{
public:
	void SetAmount(int inCurrent, int inMax);
	// Shows the present progress, or that the item has the highest level.
	void SetWithId(const std::string& inItemId);
	// Counts up to the present number of cards, of which inAdded are new.
	void CountUp(const std::string& inItemId, int inAdded);
	// Animated. Completes a running animation first.
	void AddAmount(int inAdded);
	bool IsAtTop() const { return m_IsAtTop; }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> FillBar;
	engine::Ref<engine::UiRect> FillRect;
	engine::Ref<engine::Label> Amount;
	int _current = 0;
	int _max = 0;
	bool m_IsAtTop = false;
	engine::Tween m_Adding;
};
