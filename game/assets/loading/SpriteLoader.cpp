#include "game/assets/loading/SpriteLoader.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "game/defs/match/GlobalStrings.h"

#include <cstdio>

namespace SpriteLoader
{

namespace
{

constexpr double MAX_WAIT = 10.0;

std::string Numbered(const char* inStart, int inNumber)
{
	return inStart + std::to_string(inNumber);
}

// Shows the image once it is loaded, then releases the previous one.
template <class T, class Show>
engine::Task LoadPicture(RequestHolder outHolder, std::string inPath, int inPriority, Show inShow)
{
	const std::shared_ptr<ResourceHolder<T>> request =
	    AssetBundlesManager::Instance().RequestLoadAssetBundle<T>(inPriority, inPath, true);
	const double deadline = engine::Time::Now() + MAX_WAIT;
	while (!request->IsDone() && engine::Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	if (request->Asset() == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: " + inPath);
	}
	inShow(request->Asset());
	outHolder.CleanUpAndAssign(request);
}

} // namespace

std::shared_ptr<engine::Sprite> RequestHolder::Sprite() const
{
	const auto picture = std::dynamic_pointer_cast<ResourceHolder<engine::Sprite>>(*m_Request);
	return picture != nullptr ? picture->Asset() : nullptr;
}

std::string GetPlayerIconPath(int inIndex)
{
	char path[64];
	std::snprintf(path, sizeof(path), "Gui-PlayerIcons-PlayerIcon_%03d", inIndex);
	return path;
}

float GetAspectRation(const engine::Texture* inTexture)
{
	return inTexture != nullptr ? static_cast<float>(inTexture->Width()) / static_cast<float>(inTexture->Height())
	                            : 1.0f;
}

engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, std::string inPath,
                              int inPriority)
{
	return LoadPicture<engine::Texture>(std::move(outHolder), std::move(inPath), inPriority,
	                                    [outImage](std::shared_ptr<engine::Texture> inTexture) {
		                                    if (!outImage)
		                                    {
			                                    return;
		                                    }
		                                    if (auto* fitter = outImage->GetComponent<engine::AspectFitter>())
		                                    {
			                                    fitter->SetAspect(GetAspectRation(inTexture.get()));
		                                    }
		                                    outImage->SetTexture(std::move(inTexture));
	                                    });
}

engine::Task LoadItemInternalSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inPath,
                                    int inPriority)
{
	if (outImage)
	{
		outImage->AwaitSprite();
	}
	return LoadPicture<engine::Sprite>(std::move(outHolder), std::move(inPath), inPriority,
	                                   [outImage](std::shared_ptr<engine::Sprite> inSprite) {
		                                   if (outImage)
		                                   {
			                                   outImage->SetSprite(std::move(inSprite));
		                                   }
	                                   });
}

engine::Task LoadItem(engine::Ref<engine::RawImage> outImage, ItemType inType, std::string inItemID,
                      RequestHolder outHolder, int inPriority)
{
	return LoadItemInternal(outImage, outHolder,
	                        "Gui-Loadout-" + std::string(engine::EnumName(inType)) + "-" + inItemID, inPriority);
}

engine::Task LoadPassiveSkill(engine::Ref<engine::RawImage> outImage, std::string inItemID, RequestHolder outHolder)
{
	return LoadItemInternal(outImage, outHolder, GlobalStrings::SkillIconLocation + inItemID,
	                        AssetBundlePriority::PlayerFPV);
}

engine::Task LoadPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex)
{
	return LoadItemInternal(outImage, outHolder, GetPlayerIconPath(inIndex), AssetBundlePriority::PlayerFPV);
}

engine::Task LoadNextPlayerIcon(engine::Ref<engine::RawImage> outImage, RequestHolder outHolder, int inIndex)
{
	outImage->SetTexture(nullptr);
	return LoadPlayerIcon(outImage, std::move(outHolder), inIndex);
}

engine::Task LoadPlayerIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inIndex,
                                  int inPriority)
{
	return LoadItemInternalSprite(outImage, outHolder, GetPlayerIconPath(inIndex), inPriority);
}

engine::Task LoadMapBGSprite(RequestHolder outHolder, std::string inMapName)
{
	return LoadItemInternalSprite(nullptr, outHolder, "textures-ui-menus-lobby-map_" + inMapName,
	                              AssetBundlePriority::PlayerFPV);
}

engine::Task LoadRankSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inRankEmblem,
                            int inCategory, int inPriority)
{
	return LoadItemInternalSprite(outImage, outHolder, Numbered(("Gui-HUD-Rank-" + inRankEmblem).c_str(), inCategory),
	                              inPriority);
}

engine::Task LoadSafeSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inSafeID)
{
	return LoadItemInternalSprite(outImage, outHolder, Numbered("Gui-HUD-Safes-safe_level_", inSafeID),
	                              AssetBundlePriority::ImportantTextures);
}

engine::Task LoadAbilitySprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName)
{
	return LoadItemInternalSprite(outImage, outHolder, "Gui-HUD-Abilities-" + inName, AssetBundlePriority::PlayerFPV);
}

engine::Task LoadTouchIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName)
{
	return LoadItemInternalSprite(outImage, outHolder, "Gui-TouchIcons-TouchIcons_" + inName,
	                              AssetBundlePriority::PlayerFPV);
}

engine::Task LoadThrowableSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inName)
{
	return LoadItemInternalSprite(outImage, outHolder, "Gui-HUD-Throwables-" + inName, AssetBundlePriority::PlayerFPV);
}

} // namespace SpriteLoader
