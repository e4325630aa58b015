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

// The one place that knows where the pictures of players, items and ranks are. The tasks put a picture into its place
// and end; a missing one is logged and clears the place.
namespace SpriteLoader
{

// Folders are named after them.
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

// Whose items a screen shows.
enum class SideFilter : int
{
	NotSpecified = -1,
	Heister = 0,
	Enforcer = 1
};

// The picture that an element shows, kept for as long as it does. Copies are the same holder. Elements let go of it
// when they are switched off or destroyed.
class RequestHolder
{
public:
	// None lets go of it.
	void CleanUpAndAssign(std::shared_ptr<ResourceHolderBase> inRequest) { *m_Request = std::move(inRequest); }
	const std::shared_ptr<ResourceHolderBase>& Request() const { return *m_Request; }
	// None while it loads, and when it is no sprite.
	std::shared_ptr<engine::Sprite> Sprite() const;

private:
	std::shared_ptr<std::shared_ptr<ResourceHolderBase>> m_Request =
	    std::make_shared<std::shared_ptr<ResourceHolderBase>>();
};

engine::Task LoadItem(engine::Ref<engine::RawImage> outImage, ItemType inType, std::string inItemID,
                      RequestHolder outHolder, int inPriority);
engine::Task LoadPassiveSkill(engine::Ref<engine::RawImage> outImage, std::string inItemID, RequestHolder outHolder);
engine::Task LoadPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex);
// In the place of somebody else's: his own name must not stand beside that one's face.
engine::Task LoadNextPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex);
engine::Task LoadPlayerIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inIndex,
                                  int inPriority);
// Into the holder alone.
engine::Task LoadMapBGSprite(RequestHolder outHolder, std::string inMapName);
engine::Task LoadRankSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inRankEmblem,
                            int inCategory, int inPriority);
engine::Task LoadSafeSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inSafeID);
engine::Task LoadAbilitySprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);
engine::Task LoadTouchIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);
engine::Task LoadThrowableSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName);

// "Gui-PlayerIcons-PlayerIcon_007": a dash stands for a folder.
std::string GetPlayerIconPath(int inIndex);
// Width by height; 1 without a picture.
float GetAspectRation(const engine::Texture* inTexture);

// What all the others come to.
engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, std::string inPath,
                              int inPriority);
engine::Task LoadItemInternalSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inPath,
                                    int inPriority);

} // namespace SpriteLoader
