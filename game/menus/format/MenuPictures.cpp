#include "game/menus/format/MenuPictures.h"

#include "engine/core/Resources.h"
#include "engine/ui/Image.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>

namespace NewMenus::Utils
{

std::string GetPoseIconPath(int inPoseId)
{
	return GlobalStrings::PoseIconPath + std::to_string(inPoseId);
}

std::string GetSkinPalettePath(const std::string& inItemId, int inSkinId)
{
	if (inSkinId != 0 && PfPlayerData::PlayerSkins.ContainsWeaponSkin(inItemId, inSkinId))
	{
		return GlobalStrings::SkinPalettesPath + inItemId + "_" + std::to_string(inSkinId);
	}
	// All armours share one set of skins.
	return inSkinId != 0 && PfPlayerData::PlayerSkins.ContainsArmorSkin(inSkinId)
	           ? std::string(GlobalStrings::SkinPalettesPath) + GlobalStrings::Armor + "_" + std::to_string(inSkinId)
	           : GlobalStrings::SkinPalettesPathDefault;
}

engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                              SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize,
                              std::function<void()> inOnCompleted, int inPriority)
{
	co_await SpriteLoader::LoadItemInternal(outImage, outRequestHolder, std::move(inFullPath), inPriority);
	if (inSetNativeSize && outImage)
	{
		outImage->SetNativeSize();
	}
	if (inOnCompleted)
	{
		co_await engine::EndOfFrame();
		inOnCompleted();
	}
}

engine::Task LoadSkinIcon(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                          SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize,
                          std::function<void()> inOnComplete)
{
	std::string file = inFullPath;
	std::replace(file.begin(), file.end(), '-', '/');
	if (!engine::Resources::FindFile(file, {".png", ".sprite"}))
	{
		inFullPath = GlobalStrings::SkinPalettesPathDefault;
	}
	return LoadItemInternal(outImage, std::move(inFullPath), std::move(outRequestHolder), inSetNativeSize,
	                        std::move(inOnComplete));
}

TokenData CreateFakeTokenForSkin(const std::string& inItemId, int inSkinId, Category inCategory)
{
	auto item = std::make_shared<CatalogItem>();
	item->ItemId = inItemId;
	item->ItemImageUrl = GetSkinPalettePath(inItemId, inSkinId);
	TokenData token;
	token.ItemID = inItemId + std::to_string(inSkinId);
	token.Token = std::move(item);
	token.Category = inCategory;
	return token;
}

TokenData CreateFakeTokenForPose(int inPoseId, const std::string& inTokenId)
{
	auto item = std::make_shared<CatalogItem>();
	item->ItemId = inTokenId;
	item->ItemImageUrl = GetPoseIconPath(inPoseId);
	TokenData token;
	token.ItemID = std::to_string(inPoseId);
	token.Token = std::move(item);
	token.Category = Category::Character;
	return token;
}

} // namespace NewMenus::Utils
