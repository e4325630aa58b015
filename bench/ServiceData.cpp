/*
 * Builds SQLite data for benchmarks in a temporary folder that all callers in the process share.
 * Each request for a folder yields the next numbered path below it, and one SQL script multiplies
 * a played account into many. The script only inserts, so the tables and the played account must
 * already exist in the folder's database.
 */
#include "bench/ServiceData.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <sqlite3.h>

std::string NewServiceFolder()
{
	static int count = 0;
	char folder[] = "/tmp/heist-bench-XXXXXX";
	static const std::string root = ::mkdtemp(folder);
	// Registered after `root`, so that it runs before `root` is destroyed.
	[[maybe_unused]] static const int cleaner = std::atexit([] { std::filesystem::remove_all(root); });
	// Only the path is made here, "/1" for the first call and "/2" for the next; the numbered
	// folder itself is not created.
	return root + "/" + std::to_string(++count);
}

// The IDs run from `inFirst` to `inFirst + inCount - 1`: 1001 and 3 give 1001, 1002 and 1003. They
// must not be in use yet. The recursion emits its first row before testing the limit, so `inCount`
// must be at least 1.
void AddAccounts(const std::string& inFolder, service::PlayerId inPlayed, service::PlayerId inFirst, int inCount)
{
	sqlite3* database = nullptr;
	sqlite3_open((inFolder + "/backend.sqlite").c_str(), &database);
	const std::string played = std::to_string(inPlayed);
	// CROSS JOIN keeps SQLite from reordering the joins: the rows must be inserted by ascending ID, at the end of each
	// table.
	const std::string sql = "PRAGMA synchronous=OFF; PRAGMA cache_size=-2000000; BEGIN;"
	                        "CREATE TEMP TABLE copies AS WITH RECURSIVE n(id) AS (SELECT " +
	                        std::to_string(inFirst) + " UNION ALL SELECT id+1 FROM n WHERE id<" +
	                        std::to_string(inFirst + inCount - 1) +
	                        ") SELECT id FROM n;"
	                        "INSERT INTO players SELECT c.id, created, 'P'||c.id, 'P'||c.id, icon, cash, gold"
	                        " FROM copies c CROSS JOIN players p ON p.id=" +
	                        played +
	                        ";INSERT INTO cards SELECT c.id, item, place, uses, level, spent"
	                        " FROM copies c CROSS JOIN cards p ON p.player=" +
	                        played +
	                        ";INSERT INTO player_data SELECT c.id, key, is_own, value, updated"
	                        " FROM copies c CROSS JOIN player_data p ON p.player=" +
	                        played +
	                        ";INSERT INTO statistics SELECT c.id, name, version, value+abs(random())%100"
	                        " FROM copies c CROSS JOIN statistics p ON p.player=" +
	                        played + " AND (name<>'ElitePoints' OR c.id%100=0); COMMIT";
	char* problem = nullptr;
	// Execution stops at the first statement that fails. COMMIT is then not reached, and closing
	// the connection rolls the inserts back.
	sqlite3_exec(database, sql.c_str(), nullptr, nullptr, &problem);
	if (problem != nullptr)
	{
		std::fprintf(stderr, "%s\n", problem);
	}
	sqlite3_free(problem);
	sqlite3_close(database);
}
