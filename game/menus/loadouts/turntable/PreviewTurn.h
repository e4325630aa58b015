/*
 * Holds the MenuModels loading flag for its lifetime; it doesn't test the flag, so check
 * `IsLoading` before creating one.
 */
#pragma once

#include "game/menus/loadouts/turntable/MenuModels.h"

// Nobody else loads meanwhile, however this ends.
class PreviewTurn
{
public:
	PreviewTurn() { MenuModels::Instance()->SetIsLoading(true); }
	~PreviewTurn()
	{
		if (MenuModels* models = MenuModels::Instance())
		{
			models->SetIsLoading(false);
		}
	}
	PreviewTurn(const PreviewTurn&) = delete;
	PreviewTurn& operator=(const PreviewTurn&) = delete;
};
