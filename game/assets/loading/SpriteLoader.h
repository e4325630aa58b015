#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>

namespace engine
{
class Image;
}

// In which order waiting pictures and models are loaded; higher ones first.
namespace AssetBundlePriority
{
inline constexpr int PlayerFPV = 1000;
}

// The one place that knows where the pictures of players, items and ranks are.
namespace SpriteLoader
{

// The picture that an element shows, kept for as long as it does. Copies are the same holder.
class RequestHolder
{
public:
	// None lets go of it.
	void CleanUpAndAssign(std::shared_ptr<void> inPicture) { *m_Request = std::move(inPicture); }

private:
	std::shared_ptr<std::shared_ptr<void>> m_Request = std::make_shared<std::shared_ptr<void>>();
};

// "Gui-PlayerIcons-PlayerIcon_007": a dash stands for a folder.
std::string GetPlayerIconPath(int inIndex);

engine::Task LoadPlayerIconSprite(engine::Ref<engine::Image> outImage, RequestHolder outHolder, int inIndex,
                                  int inPriority);

} // namespace SpriteLoader
