-- Reports how the game is played, from the analytics events in the game server's database: sqlite3 -box server.db < tools/play.sql
-- The server keeps events for 60 days, and at most 2,000 a day for each player. If there are more players than its option --events says (usually 2,000), it
-- keeps only the events of that many, chosen at random. The numbers below then count only these players.
-- Each event has the player's local time, the open windows (ui_id), the days since the player's first start, the number of the visit (login) and the level.
-- src/Game/Analytics/AnalyticsEvents.cs lists what else they have.

SELECT substr(content ->> 'timelocal', 1, 8) AS day, count(DISTINCT player) AS players, count(DISTINCT player || (content ->> 'login')) AS visits,
    sum(content ->> 'duration') / 60 AS minutes
FROM event WHERE name IN ('balance', 'PauseUI') GROUP BY 1 ORDER BY 1 DESC LIMIT 14;

SELECT content ->> 'days' AS "days since first start", count(DISTINCT player) AS players
FROM event WHERE name = 'balance' GROUP BY 1 ORDER BY 1 LIMIT 15;

SELECT CASE content ->> 'source' WHEN 0 THEN 'advertisement' WHEN 1 THEN 'organic' WHEN 3 THEN 'social network' END AS "came from",
    content ->> 'referrer' AS referrer, count(DISTINCT player) AS players
FROM event WHERE name = 'balance' GROUP BY 1, 2 ORDER BY players DESC LIMIT 15;

SELECT content ->> 'milestone' AS "step of the start", count(DISTINCT player) AS players, count(*) AS times,
    max(content ->> 'onlinetime') AS "slowest in seconds"
FROM event WHERE name = 'funnel' GROUP BY 1 ORDER BY min(number);

SELECT name AS milestone, count(*) AS players, min(content ->> 'login') AS "earliest visit"
FROM event WHERE name = content ->> 'eventName' GROUP BY 1 ORDER BY players DESC;

SELECT content ->> 'name' AS window, count(*) AS times, sum(content ->> 'seconds') / 60 AS minutes
FROM event WHERE name = 'window_closed' GROUP BY 1 ORDER BY sum(content ->> 'seconds') DESC LIMIT 15;

SELECT content ->> 'machine' AS "slot machine", count(DISTINCT player) AS players, count(*) AS visits
FROM event WHERE name = 'machine_attempts' AND content ->> 'exitCode' = 2 GROUP BY 1 ORDER BY visits DESC;

SELECT content ->> 'category_id' AS "coins spent on", content ->> 'item_id' AS item, count(*) AS times, sum(content ->> 'coins_spent') AS coins
FROM event WHERE name = 'coins_spent' GROUP BY 1, 2 ORDER BY coins DESC LIMIT 15;

SELECT content ->> 'purchase_name' AS "product for money", sum(name = 'BuyIAP') AS times, count(DISTINCT iif(name = 'BuyIAP', player, NULL)) AS players,
    round(sum(iif(name = 'BuyIAP', content ->> 'price', 0)), 2) AS dollars, sum(name = 'BuyIAP_Fail' AND content ->> 'reason' = 'Cancelled') AS cancelled,
    sum(name = 'BuyIAP_Fail' AND content ->> 'reason' <> 'Cancelled') AS failed
FROM event WHERE name IN ('BuyIAP', 'BuyIAP_Fail') GROUP BY 1 ORDER BY dollars DESC, failed DESC, cancelled DESC LIMIT 15;

SELECT content ->> 'day' AS day, count(*) AS players, sum(content ->> 'spent') AS "coins spent", sum(content ->> 'left') / count(*) AS "average coins left"
FROM event WHERE name = 'coins_of_day' GROUP BY 1 ORDER BY 1 DESC LIMIT 14;

SELECT coalesce(nullif(content ->> iif(name = 'reward', 'source_type_id', 'item_id'), ''), 'quests, shop') AS "source of gifts",
    coalesce(content ->> 'reward_id', 'coins') AS goods, count(*) AS times, sum(coalesce(content ->> 'amount', content ->> 'coins_received')) AS total
FROM event WHERE name IN ('reward', 'coins_received') GROUP BY 1, 2 ORDER BY times DESC LIMIT 20;

-- Players who have been away for more than a week, by the windows that were open when they were last seen.
SELECT content ->> 'ui_id' AS "last seen in", content ->> 'level_id' AS level, count(*) AS players
FROM event WHERE number IN (SELECT max(number) FROM event GROUP BY player) AND day < (SELECT max(day) FROM event) - 7
GROUP BY 1, 2 ORDER BY players DESC LIMIT 15;
