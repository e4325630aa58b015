#pragma once

#include "engine/core/Task.h"
#include "game/assets/bundles/AssetBundlesManager.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine
{
class Image;
class RawImage;
class Sprite;
class Texture;
} // namespace engine

// Loads the images of players, items, maps and ranks, and knows their paths. Each task sets the image and ends. If the
// image is missing, it logs an error and clears the element.
namespace SpriteLoader
{

// The names are also folder names.
enum class ItemType : int
{
	Character = 0,
	PrimaryWeapon = 1,
	SecondaryWeapon = 2,
	Mask = 3,
	Armor = 4,
	Throwable = 5,
	Ability = 6,
	Class = 7
};

// The side whose items a screen shows.
enum class SideFilter : int
{
	NotSpecified = -1,
	Heister = 0,
	Enforcer = 1
};

// Keeps an element's image loaded while it is shown. Copies share the same image. Elements release it when they are
// disabled or destroyed.
class RequestHolder
{
public:
	// nullptr releases the image.
	void CleanUpAndAssign(std::shared_ptr<ResourceHolderBase> inRequest) { *m_Request = std::move(inRequest); }
	const std::shared_ptr<ResourceHolderBase>& Request() const { return *m_Request; }
	// Returns nullptr while it is loading, or if it isn't a sprite.
	std::shared_ptr<engine::Sprite> Sprite() const;

private:
	std::shared_ptr<std::shared_ptr<ResourceHolderBase>> m_Request =
	    std::make_shared<std::shared_ptr<ResourceHolderBase>>();
};

engine::Task LoadItem(engine::Ref<engine::RawImage> outImage, ItemType inType, std::string inItemID,
                      RequestHolder outHolder, int inPriority);
engine::Task LoadPassiveSkill(engine::Ref<engine::RawImage> outImage, std::string inItemID, RequestHolder outHolder);
engine::Task LoadPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex);
// For reused elements: clears the previous player's icon first, so that it never stands beside the new name.
engine::Task LoadNextPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex);
engine::Task LoadPlayerIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inIndex,
                                  int inPriority);
// Loads the image into outHolder only.
engine::Task LoadMapBGSprite(RequestHolder outHolder, std::string inMapName);
engine::Task LoadRankSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inRankEmblem,
                            int inCategory, int inPriority);
engine::Task LoadSafeSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inSafeID);
engine::Task LoadAbilitySprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);
engine::Task LoadTouchIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);
engine::Task LoadThrowableSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);

// Returns a path like "Gui-PlayerIcons-PlayerIcon_007". Dashes separate folders.
std::string GetPlayerIconPath(int inIndex);
// Width divided by height; 1 for nullptr.
float GetAspectRation(const engine::Texture* inTexture);

// All other tasks use these.
engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, std::string inPath,
                              int inPriority);
engine::Task LoadItemInternalSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inPath,
                                    int inPriority);

} // namespace SpriteLoader
