#pragma once

#include "game/menus/profile/UiRankEmblemController.h"

// The small emblem for layouts of a match, where its pictures are there at once.
class RankEmblemControllerHUD final : public UiRankEmblemController
{
public:
	static std::shared_ptr<engine::Sprite> LoadSprite(const std::string& inPrefix, int inCategory);

private:
	void ShowPictures(int inCategory, int inPriority) override;
};
