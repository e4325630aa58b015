#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>

// Pictures of items, skins and poses. In the place of one a dash stands for a folder.
namespace NewMenus::Utils
{

std::string GetPoseIconPath(int inPoseId);
// Of a skin that the player does not own, the default one's.
std::string GetSkinPalettePath(const std::string& inItemId, int inSkinId);
// As large as the picture itself if that is asked for. The last call comes at the end of a frame.
engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                              SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                              std::function<void()> inOnCompleted = {},
                              int inPriority = AssetBundlePriority::SceneTexture);
// A skin without a picture has the default one's.
engine::Task LoadSkinIcon(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                          SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                          std::function<void()> inOnComplete = {});
// Cards that stand for a skin and a pose, where lists show cards.
TokenData CreateFakeTokenForSkin(const std::string& inItemId, int inSkinId, Category inCategory);
TokenData CreateFakeTokenForPose(int inPoseId, const std::string& inTokenId);

} // namespace NewMenus::Utils
