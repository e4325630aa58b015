/*
 * Declares the pages that show a news item, with a class for each kind of content. The base class
 * handles date, description, the hidden wait for the layout and the report of the height, and the
 * derived classes fill in the rest. Their SetData has to finish with Begin, which starts that
 * wait. SettledHeight can be overridden where the page's rectangle alone doesn't give the height.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>

namespace engine
{
class CanvasGroup;
class Label;
class RawImage;
class UiRect;
} // namespace engine

class UiCharacterIconList;
class UiItemInfoStats;

// Page of a news item. Appears when its layout has settled, then reports its height.
class UiNewsData : public engine::Component
{
public:
	using OnSize = std::function<void(float)>;

	// inOnSizeSet is called some frames later, not during this call, so whatever it captures has
	// to live until then.
	virtual void SetData(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet) = 0;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	void Begin(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet);
	engine::Task GetRecSize();
	// Called after the wait and before the page becomes visible.
	virtual float SettledHeight();

	engine::Ref<engine::Label> Date;
	engine::Ref<engine::Label> Description;

private:
	OnSize _onSizeSet;
	engine::Ref<engine::CanvasGroup> _canvas;
};

// News about an item. A button opens the item's details.
class UiNewsDataItem : public UiNewsData
{
public:
	void SetData(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet) final;
	void LoadItemInfo();

protected:
	static void DescribeItem(engine::TypeDescription& outType);
	// Called before Begin, and only with a token that was found, so inToken is not null.
	virtual void ShowItem(const TokenDataPtr& inToken, const NewsContent& inContent) = 0;

private:
	// Kept for LoadItemInfo, which runs after SetData has returned.
	std::string _itemId;
};

class UiNewsDataWeapon final : public UiNewsDataItem
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	void ShowItem(const TokenDataPtr& inToken, const NewsContent& inContent) override;
	float SettledHeight() override;

	engine::Ref<engine::Label> TypeAndRarity;
	engine::Ref<UiItemInfoStats> InfoStats;
	engine::Ref<UiCharacterIconList> CharacterList;
	engine::Ref<engine::RawImage> WeaponImage;
	engine::Ref<engine::UiRect> Specs;
	engine::Ref<engine::UiRect> CharactersRect;
	engine::Ref<engine::UiRect> WeaponRect;
};

// Reports the height of its rectangle as it is, unlike the weapon page.
class UiNewsDataCharacter final : public UiNewsDataItem
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	void ShowItem(const TokenDataPtr& inToken, const NewsContent& inContent) override;

	engine::Ref<engine::Label> TypeAndRole;
	engine::Ref<engine::Label> SkillDescriptionText;
	engine::Ref<engine::Label> PassiveSkillText;
	engine::Ref<engine::RawImage> CharacterImage;
	engine::Ref<engine::RawImage> AbilityImage;
	engine::Ref<engine::RawImage> PassiveImage;
};

// Needs no item, so it derives from the base class directly and has its own SetData.
class UiNewsDataGeneric final : public UiNewsData
{
public:
	void SetData(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet) override;
	// Does nothing, because the backend has no rewards for reading.
	void ClaimReward() {}

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Intro;
	engine::Ref<engine::RawImage> Picture; // same image as on the button, larger
	engine::Ref<engine::SceneObject> RewardObject;
};
