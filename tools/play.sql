-- Reports how the game is played, from the analytics events in the game server's database: sqlite3 -box server.db < tools/play.sql
-- The server keeps events for 60 days, and at most 2,000 a day for each player. If there are more players than its option --events says (usually 2,000), it
-- keeps only the events of that many, chosen at random. The numbers below then count only these players.
-- Each event has its time, the number of the visit and the second in it, the open windows, and the player's level, coins and carrots.

SELECT date(content ->> 'time') AS day, count(DISTINCT player) AS players, count(DISTINCT player || (content ->> 'visit')) AS visits,
    sum(content ->> 'seconds') / 60 AS minutes
FROM event WHERE name IN ('balance', 'app_pause') GROUP BY 1 ORDER BY 1 DESC LIMIT 14;

SELECT content ->> 'days' AS "days since first start", count(DISTINCT player) AS players
FROM event WHERE name = 'balance' GROUP BY 1 ORDER BY 1 LIMIT 15;

SELECT CASE content ->> 'source' WHEN 0 THEN 'advertisement' WHEN 1 THEN 'organic' WHEN 3 THEN 'social network' END AS "came from",
    content ->> 'referrer' AS referrer, count(DISTINCT player) AS players
FROM event WHERE name = 'balance' GROUP BY 1, 2 ORDER BY players DESC LIMIT 15;

SELECT content ->> 'milestone' AS "step of the start", count(DISTINCT player) AS players, count(*) AS times, max(content ->> 'second') AS "slowest in seconds"
FROM event WHERE name = 'funnel_event' GROUP BY 1 ORDER BY min(number);

SELECT content ->> 'name' AS milestone, count(*) AS players, min(content ->> 'visit') AS "earliest visit"
FROM event WHERE name = 'milestone_reached' GROUP BY 1 ORDER BY players DESC;

SELECT content ->> 'name' AS window, count(*) AS times, sum(content ->> 'seconds') / 60 AS minutes
FROM event WHERE name = 'window_closed' GROUP BY 1 ORDER BY sum(content ->> 'seconds') DESC LIMIT 15;

SELECT content ->> 'machine' AS "slot machine", count(DISTINCT player) AS players, count(*) AS visits
FROM event WHERE name = 'machine_attempts' AND content ->> 'completed' GROUP BY 1 ORDER BY visits DESC;

SELECT content ->> 'category' AS "coins spent on", content ->> 'item' AS item, count(*) AS times, sum(content ->> 'amount') AS coins
FROM event WHERE name = 'coins_spent' GROUP BY 1, 2 ORDER BY coins DESC LIMIT 15;

SELECT content ->> 'product' AS "product for money", sum(name = 'buy_iap') AS times, count(DISTINCT iif(name = 'buy_iap', player, NULL)) AS players,
    round(sum(iif(name = 'buy_iap', content ->> 'price', 0)), 2) AS dollars, sum(name = 'buy_iap_fail' AND content ->> 'reason' = 'Cancelled') AS cancelled,
    sum(name = 'buy_iap_fail' AND content ->> 'reason' <> 'Cancelled') AS failed
FROM event WHERE name IN ('buy_iap', 'buy_iap_fail') GROUP BY 1 ORDER BY dollars DESC, failed DESC, cancelled DESC LIMIT 15;

SELECT content ->> 'day' AS day, count(*) AS players, sum(content ->> 'spent') AS "coins spent", sum(content ->> 'coins') / count(*) AS "average coins left"
FROM event WHERE name = 'coins_of_day' GROUP BY 1 ORDER BY 1 DESC LIMIT 14;

SELECT iif(content ->> 'name' = '', 'levels, quests, purchases', content ->> 'name') AS "source of gifts", key AS goods, count(*) AS times, sum(value) AS total
FROM event, json_each(content, '$.gifts') WHERE name = 'reward' GROUP BY 1, 2 ORDER BY times DESC LIMIT 20;

-- Players who have been away for more than a week, by the windows that were open when they were last seen.
SELECT content ->> 'windows' AS "last seen in", content ->> 'level' AS level, count(*) AS players
FROM event WHERE number IN (SELECT max(number) FROM event GROUP BY player)
    AND julianday(content ->> 'time') < (SELECT max(julianday(content ->> 'time')) - 7 FROM event)
GROUP BY 1, 2 ORDER BY players DESC LIMIT 15;
