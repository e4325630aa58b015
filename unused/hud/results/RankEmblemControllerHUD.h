#pragma once

#include "game/menus/profile/UiRankEmblemController.h"

// Small rank emblem for layouts of a match, where the sprites can be loaded immediately.
class RankEmblemControllerHUD final : public UiRankEmblemController
{
public:
	static std::shared_ptr<engine::Sprite> LoadSprite(const std::string& inPrefix, int inCategory);

private:
	void ShowPictures(int inCategory, int inPriority) override;
};
