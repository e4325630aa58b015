#include "game/assets/loading/SpriteLoader.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <cstdio>

namespace SpriteLoader
{

namespace
{

engine::Task LoadItemInternalSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, std::string inPath)
{
	co_await engine::NextFrame();
	std::string file = inPath;
	std::replace(file.begin(), file.end(), '-', '/');
	const std::shared_ptr<engine::Sprite> sprite = engine::Resources::Load<engine::Sprite>(file);
	if (sprite == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: " + inPath);
	}
	if (outImage)
	{
		outImage->SetSprite(sprite);
	}
	outHolder.CleanUpAndAssign(sprite);
}

} // namespace

std::string GetPlayerIconPath(int inIndex)
{
	char path[64];
	std::snprintf(path, sizeof(path), "Gui-PlayerIcons-PlayerIcon_%03d", inIndex);
	return path;
}

engine::Task LoadPlayerIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inIndex, int)
{
	return LoadItemInternalSprite(std::move(outImage), std::move(outHolder), GetPlayerIconPath(inIndex));
}

} // namespace SpriteLoader
