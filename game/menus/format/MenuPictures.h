#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>

// Images of items, skins and poses. Their paths have dashes instead of slashes.
namespace NewMenus::Utils
{

std::string GetPoseIconPath(int inPoseId);
// Returns the path of the default skin's image if the player doesn't own the skin.
std::string GetSkinPalettePath(const std::string& inItemId, int inSkinId);
// inSetNativeSize gives the image the size of its texture. inOnCompleted runs at the end of a frame.
engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                              SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                              std::function<void()> inOnCompleted = {},
                              int inPriority = AssetBundlePriority::SceneTexture);
// Falls back to the default skin's image if there is no file.
engine::Task LoadSkinIcon(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                          SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                          std::function<void()> inOnComplete = {});
// Placeholder cards that represent a skin or a pose in lists of cards.
TokenData CreateFakeTokenForSkin(const std::string& inItemId, int inSkinId, Category inCategory);
TokenData CreateFakeTokenForPose(int inPoseId, const std::string& inTokenId);

} // namespace NewMenus::Utils
