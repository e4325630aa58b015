#pragma once

#include "game/menus/loadouts/turntable/MenuModels.h"

// RAII lock: one preview loads at a time.
class PreviewLoadLock
{
public:
	PreviewLoadLock() { MenuModels::Instance()->SetIsLoading(true); }
	~PreviewLoadLock()
	{
		if (MenuModels* models = MenuModels::Instance())
		{
			models->SetIsLoading(false);
		}
	}
	PreviewLoadLock(const PreviewLoadLock&) = delete;
	PreviewLoadLock& operator=(const PreviewLoadLock&) = delete;
};
