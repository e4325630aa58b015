#pragma once

#include "game/menus/loadouts/turntable/MenuModels.h"

// Nobody else loads meanwhile, however this ends.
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
