#pragma once

#include "engine/core/Component.h"
#include "engine/ui/UiColor.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>

namespace engine
{
class Button;
class Image;
class Label;
class Material;
class RawImage;
} // namespace engine

// A slot of a build: the image and level of its item. A tap calls the callback with the slot's index.
class UiLoadoutBuildItem final : public engine::Component
{
public:
	using OnClick = std::function<void(int)>;

	::Category ItemCategory = ::Category::Primary;
	::Group Group = ::Group::Both; // side that can use the item

	const std::string& ItemId() const { return _itemId; }

	void SetupItem(const TokenDataPtr& inToken, int inToggleId, OnClick inOnClick);
	void SetupItemAsPose(int inPoseId, int inToggleId, OnClick inOnClick);
	void UpdateItem(const TokenData& inToken);
	void UpdatePose(int inPoseId);
	void OnIconLoaded();
	void SetSelected(bool inIsSelected);
	void OnClicked();

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowLevel(const std::string& inItemId);
	void LoadPicture(const std::string& inPath, bool inShowsWhenLoaded);

	engine::Ref<engine::Label> Level;
	engine::Ref<engine::RawImage> Icon;
	engine::Ref<engine::Image> Background;
	engine::Ref<engine::SceneObject> Highlighted; // while it is selected
	engine::Ref<engine::SceneObject> Corners;     // while it is not
	std::string _itemId;
	bool _isSelected = false;
	int _toggleId = 0;
	OnClick _onClick;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// Button that opens the build of a character. The player can look at characters that they don't own.
class UiLoadoutCharacterButton final : public engine::Component
{
public:
	using OnClick = std::function<void(const std::string&)>;

	const std::string& ItemId() const { return _itemId; }

	void LoadItem(const TokenDataPtr& inToken, OnClick inOnClick);
	void OnClicked();
	static engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inPath);

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::Label> Status;
	engine::Ref<engine::RawImage> CharacterIcon;
	std::shared_ptr<engine::Material> InvertMaterial; // for portraits of locked characters
	engine::Ref<engine::Button> Button;
	std::string _itemId;
	OnClick _onClick;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// A row of a stats list; every second one has a background.
class UiLoadoutStatsItem final : public engine::Component
{
public:
	engine::Ref<engine::Label> Title;
	engine::Ref<engine::Label> Number;

	void Set(const std::string& inTitle, const std::string& inNumber, int inIndex, bool inIsGray);
	// Leaves that much space for other columns at the right edge.
	void ReserveRight(float inWidth);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Bg;
	engine::UiColor Gray = engine::Color{0.5f, 0.5f, 0.5f, 1.0f};
};
