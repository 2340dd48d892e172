#!/usr/bin/env python3
"""A whole game server, to copy and to change; docs/operators.md tells why each answer is as it is.

    ./play                                              # once: it builds the content, too
    python3 tests/journey/operator/server.py --port 8080
    ./play --server http://127.0.0.1:8080/

It has accounts, guests, the story's fights and their rewards, and a chat. Players are kept in one file.
"""

import argparse
import asyncio
import base64
import calendar
import hashlib
import hmac
import json
import os
import random
import re
import secrets
import socket
import struct
import sys
import threading
import time
import traceback
import urllib.parse
import zlib
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer
from pathlib import Path

# ---- What client and server agree on

ALPHABET = "6cmEUu9oPyjz_v73kfheq2SNaldpbKZs1M5J8rinWwOVXxI0RQCHgLBtYD4G-TAF~"
STANDARD = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/="
KEY = "PxSa2Mtj"

TABLE, RECORD, VERSIONS, LOOK_UP, HEARTBEAT = 0, 1, 2, 3, 4
STORE, COUNT, COMMENTS = 1001, 1002, 1109
RANKING, TICKET, RESULT = 43210, 44444, 44445
UNREAD = TABLE, RECORD, VERSIONS, LOOK_UP, STORE, COUNT  # but for a lesson's update

GOLD, EXPERIENCE, SOULS = 0, 2, 4  # what a row of a table gives, by its "type"

LONGEST_FIGHT = 900  # seconds; who leaves one in the middle doesn't say so


class Refusal(Exception):
    """The player reads its text."""


def md5(text):
    return hashlib.md5(text.encode()).hexdigest()


def payload_of(info):
    """A digest of 32 signs, and the JSON in Base64 of the game's own alphabet."""
    digest, text = info[:32], info[32:]
    if not hmac.compare_digest(digest.encode(), md5(text + KEY).encode()):
        raise Refusal("请求损坏了。")
    try:
        payload = json.loads(base64.b64decode(text.translate(str.maketrans(ALPHABET, STANDARD))))
    except (ValueError, RecursionError):
        payload = None
    if not isinstance(payload, dict):
        raise Refusal("请求损坏了。")
    return payload


def number(value):
    """Clients send what they like."""
    try:
        return int(float(value))
    except (TypeError, ValueError, OverflowError):
        return 0


def utc(seconds):
    return time.strftime("%Y-%m-%d %H:%M:%S", time.gmtime(seconds))


# ---- The tables, and the packs that the client loads after its start

NEVER_KEPT = -10000  # a table with this version or a lower one is asked for when it is wanted


def version_of(name, text):
    """It follows from the text: who has an older one fetches this. By the same digest the client
    knows what it has brought along. Lists of files ("level1_res_1") needn't be kept."""
    digest = int(hashlib.sha256(text.encode()).hexdigest()[:8], 16) >> 2
    return NEVER_KEPT - digest if "_res_" in name and not name.startswith("shell_res_") else digest


class Content:
    def __init__(self, folder, address):
        self.folder = Path(folder)
        self.tables = {}
        for file in (self.folder / "tables").glob("*.json"):
            text = file.read_text().replace('"BASE', '"' + address)
            table = json.loads(text)
            table.setdefault("ver", version_of(file.stem, text))
            table["finished"] = 1
            self.tables[file.stem] = table
        self.versions = [f"{name}|{table['ver']}" for name, table in sorted(self.tables.items())]
        self.digest = md5(str(self.versions))

    def table(self, name):
        if name in self.tables:
            return self.tables[name]
        if "_res_" in name:  # a list of files that all come with the client
            return {"ver": NEVER_KEPT, "finished": 1}
        raise Refusal("没有配置表 " + name + "。")

    def pack(self, name):
        file = self.folder / "packs" / name
        return file.read_bytes() if re.fullmatch(r"\w+/\w+\.pack", name) and file.is_file() else None


# ---- Players

class Player:
    """A record, what has changed in it, and orders: the client hears of nothing else."""

    def __init__(self, uid, record, session=None):
        self.uid, self.record, self.session = uid, record, session
        self.updates, self.acts = {}, []

    def get(self, path, usual=None):
        value = self.record
        for key in path.split("."):
            value = value.get(key) if isinstance(value, dict) else None
        return usual if value is None else value

    def set(self, path, value):
        *way, last = path.split(".")
        place = self.record
        for key in way:
            place = place.setdefault(key, {})
        place[last] = value
        # "0.gameMoney" is "0|gameMoney|5100" on the wire: no other "|" may stand there.
        self.updates[path] = path.replace(".", "|", 1) + "|" + json.dumps(value).replace("|", "\\u007c")

    def add(self, path, amount):
        self.set(path, self.get(path, 0) + amount)


def new_record(name, heroes):
    roles = {}
    for hero in (h for h in heroes.values() if isinstance(h, dict)):
        roles["role" + hero["id"]] = {
            "id": hero["id"], "state": 0 if hero.get("growProp") else 1,  # 1: he is awake
            "level": 0, "exp": 0, "grow": 0, "life": 60, "atk": 4, "def": 2, "crit": 1,
            "wuShuang": 1, "wsL": 0, "ssL": 0, "jumpSkill": 0 if hero.get("jumpSkillProp") else 1,
            "dress": {"dress0": {"id": hero["defaultDress"], "level": 0, "exp": 0, "soul": 0}}}
    return {
        "0": {"gameMoney": 5000, "userMoney": 100, "tl": 60, "maxTl": 60, "vipLevel": 0,
              "lastaddTime": utc(time.time()), "gang": {}, "guideRemember": {}},
        "1": {"roles": roles},
        "2": {"props": {}, "fas": {}, "chushiPropNum": [0, 0, 0, 0, 0]},
        "3": {"none": 1},
        "4": {"nickName": base64.b64encode(name.encode()).decode(), "headPic": 0, "headType": 0},
        "5": {"attention": {}, "goout": {}},
        "6": {"story": {}, "masterAi": {"lv": 0}},
        "7": {"war": {"now_g": "0", "now_i": "-1"}}}


class Players:
    """Accounts, guests, records and sessions, in one file: nobody notices a new start of the server.
    It is written whole at each change, which is quick enough for some hundred players."""

    def __init__(self, file):
        self.file = Path(file)
        self.kept = {"accounts": {}, "guests": {}, "records": {}, "tickets": {}, "sessions": {}}
        if self.file.exists():
            self.kept |= json.loads(self.file.read_text())

    def save(self):
        beside = self.file.with_suffix(".new")
        with open(beside, "w") as out:
            out.write(json.dumps(self.kept))  # four times as fast as json.dump
            out.flush()
            os.fsync(out.fileno())
        beside.replace(self.file)

    @staticmethod
    def digest(password, salt):
        return hashlib.scrypt(password.encode(), salt=bytes.fromhex(salt), n=1 << 14, r=8, p=1).hex()

    def register(self, name, password):
        if not re.fullmatch(r"[^@\s]+@[^@\s]+", name) or not 4 <= len(password) <= 20:
            return {"reg": "err", "errno": 2, "errmsg": "账号要写邮箱，密码要写4到20个字母或数字。"}
        if name.lower() in self.kept["accounts"]:  # 1: the client signs in with it
            return {"reg": "err", "errno": 1, "errmsg": "这个账号已经有人用了。", "serverID": "1"}
        salt = secrets.token_hex(16)
        self.kept["accounts"][name.lower()] = {"salt": salt, "digest": self.digest(password, salt)}
        self.save()
        return {"reg": "ok", "username": name, "password": password}

    def sign_in(self, form, content):
        name, device = form.get("username", "").lower(), form.get("maccode", "")
        if name:
            owner = self.kept["accounts"].get(name)
            known = owner and hmac.compare_digest(
                owner["digest"], self.digest(form.get("pwd", ""), owner["salt"]))
            if not known:
                return {"login": "err", "errmsg": "账号或密码不对。"}
        elif device:  # a guest is known by a secret of his device
            owner = self.kept["guests"].setdefault(hashlib.sha256(device.encode()).hexdigest(), {})
        else:
            return {"login": "err", "errmsg": "请先注册账号。"}
        if "uid" not in owner:
            owner["uid"] = str(10001 + len(self.kept["records"]))
            self.kept["records"][owner["uid"]] = new_record(name.partition("@")[0],
                                                            content.tables["roleCon"])
        uid, mark = owner["uid"], secrets.token_hex(16)
        self.kept["sessions"][uid] = {"mark": mark, "tables": content.digest}
        self.save()
        # newuser 1 would begin with the film and the first fight.
        return {"login": "ok", "uid": [uid], "session": [mark], "newuser": [0]}

    def enter(self, uid, mark):
        session = self.kept["sessions"].get(uid)
        if not session or not hmac.compare_digest(session["mark"].encode(), mark.encode()):
            return None
        return Player(uid, self.kept["records"][uid], session)


# ---- The requests

class Game:
    def __init__(self, content, players):
        self.content, self.players = content, players
        self.requests = {TABLE: self.table, VERSIONS: self.versions, RECORD: self.record,
                         HEARTBEAT: self.heartbeat, STORE: self.store, COUNT: lambda *_: {},
                         LOOK_UP: self.look_up, RANKING: self.ranking,
                         COMMENTS: lambda *_: {"getsubtitle": ""},
                         TICKET: self.ticket, RESULT: self.result}

    def answer(self, form):
        player = self.players.enter(form.get("uid", ""), form.get("mark", ""))
        if not player:
            return {"msg": "err", "error": "请重新登录。", "act": ["relogin"]}
        try:
            kind = number(form.get("type", "-1"))
            request = self.requests.get(kind)
            if not request:
                raise Refusal("Request " + form.get("type", "") + " is not available.")
            if kind not in UNREAD:
                self.rest(player)
            data = request(player, payload_of(form.get("info", "")))
        except Refusal as refusal:
            return {"msg": "err", "error": str(refusal)}
        if player.updates or kind == RESULT:  # a lost fight pays nothing, and is over all the same
            self.players.save()
        return {"msg": "ok", "timestamp": int(time.time() * 1000), "returndata": data,
                "update": list(player.updates.values()), "act": player.acts}

    def rest(self, player):
        """Stamina comes back by itself."""
        pause = self.content.tables["pubinfo"]["intavalTime"]
        since = calendar.timegm(time.strptime(player.get("0.lastaddTime"), "%Y-%m-%d %H:%M:%S"))
        back = int((time.time() - since) // pause)
        if back != 0:  # below 0 the clock was wrong then, and is right now
            player.set("0.lastaddTime", utc(since + back * pause))
        if back > 0:
            player.set("0.tl", max(player.get("0.tl"), min(player.get("0.tl") + back, player.get("0.maxTl"))))

    def versions(self, player, ask):
        return {"cfgVerArr": self.content.versions}

    def table(self, player, ask):
        names = [str(name).rstrip("|") for name in ask.get("p", [])]
        return {name: self.content.table(name) for name in names}

    def record(self, player, ask):
        """ "0|" is a whole part, "2|props.p1" a piece of one."""
        if str(ask.get("uid", player.uid)) != player.uid:
            raise Refusal("这份资料不公开。")
        found = Player(player.uid, {})
        for wire in ask.get("p", []):
            path = str(wire).replace("|", ".").rstrip(".")
            found.set(path, player.get(path, {}))
        return found.record

    def heartbeat(self, player, ask):
        """New tables are heard of at a sign-in. Nobody is led there from a fight."""
        if player.session["tables"] != self.content.digest and not self.fights(player):
            player.acts.append("relogin")
        return {"msgNumber": 0, "chatisNew": 0}

    def store(self, player, ask):
        """Lessons that are over. The copy of the device's settings ("vi" 9) needn't be kept."""
        if number(ask.get("vi")) == 0:
            key = str(ask.get("vk"))
            if not re.fullmatch(r"guideRemember\.\w{1,64}", key):
                raise Refusal("不能保存。")
            player.set("0." + key, 1)  # its update says that it has arrived
        return {}

    def look_up(self, player, ask):
        """Names and heads, for whoever stands in a list."""
        known = self.players.kept["records"]
        uids = [str(uid) for uid in ask.get("uidArr", [])[:100]]
        return {"reArr": {uid: {"vipLevel": 0, **known[uid]["4"]} for uid in uids if uid in known}}

    def ranking(self, player, ask):
        """The best of a chapter: place, score, uid. His own: whether he is in it, place, score."""
        chapter = str(number(ask.get("groupid")))
        scores = [(record["6"]["story"].get("s" + chapter, 0), uid)
                  for uid, record in self.players.kept["records"].items()]
        best = sorted((row for row in scores if row[0] > 0), reverse=True)[:50]
        rows = [[place, score, uid] for place, (score, uid) in enumerate(best, 1)]
        own = [[1, place, score] for place, score, uid in rows if uid == player.uid]
        return {"groupid": chapter, "rank_list_" + chapter: rows, "selfIndex": (own or [[0, 0, 0]])[0]}

    # ---- A fight: the ticket opens it, the result pays for it

    def fights(self, player):
        ticket = self.players.kept["tickets"].get(player.uid, {"answer": {}})
        return "answer" not in ticket and time.time() < ticket.get("since", 0) + LONGEST_FIGHT

    def stage(self, ask):
        place = number(ask.get("gr_id")), number(ask.get("in_id"))
        group = self.content.tables["instance"].get(f"group{place[0]}", {})
        stage = group.get("instance", {}).get(f"instance{place[1]}")
        if not stage or number(ask.get("gameType")) != 0:
            raise Refusal("没有这个关卡。")
        return place, stage

    def ticket(self, player, ask):
        (group, instance), stage = self.stage(ask)
        hero = player.get("1.roles").get(str(ask.get("roleid")))
        if not hero or hero["state"] != 1:
            raise Refusal("这位英雄还不能出战。")
        last = number(player.get("7.war.now_g")), number(player.get("7.war.now_i"))
        rows = self.content.tables["instance"][f"group{last[0]}"]["num"]
        following = (last[0], last[1] + 1) if last[1] + 1 < rows else (last[0] + 1, 0)
        if (group, instance) > following:
            raise Refusal("这个关卡还没有开放。")
        if player.get("0.tl") < stage["costLife"]:
            raise Refusal("体力不够。")
        kind, level = self.content.tables["roleCon"][ask["roleid"]], hero["level"]
        fighter = {key: hero[key] + kind[key + "Arr"][level] for key in ("life", "atk", "def", "crit")}
        fighter |= {"jumpSkill": hero["jumpSkill"], "skillLastTimeWs": 10, "skillCodeTimeJj": 10}
        player.set("7.war.roleidArr", [ask["roleid"]])
        player.set("7.war.r0", fighter)
        player.set("7.war.now_s_rand", str(random.randrange(10**8)))
        self.players.kept["tickets"][player.uid] = {"ask": ask, "since": int(time.time())}
        return {}

    def result(self, player, report):
        ticket = self.players.kept["tickets"].get(player.uid, {})
        proof = md5(player.get("7.war.now_s_rand", "") + str(report.get("ctime")))
        if report.get("now_s_rand_md5") != proof or not ticket:
            raise Refusal("这场战斗的结果无效。")
        if "answer" in ticket:  # it was lost on its way, and its updates with it
            player.updates |= ticket["updates"]
        else:
            ticket["answer"] = self.reward(player, ticket["ask"], report)
            ticket["updates"] = player.updates
        return ticket["answer"]

    def reward(self, player, ask, report):
        (group, instance), stage = self.stage(ask)
        score = max(0, min(number(report.get("score")), 10**6))
        if number(report.get("isWin")) != 1:
            return {"nowRate": 0, "nowScoce": score, "calcPMKScore": {"guanScore": score}}
        hit = max(0, 1000 - 100 * number(report.get("hitTimes")))
        rate = 1 if hit > 700 else 2 if hit > 400 else 3 if hit else 4  # S, A, B, C
        hero = "1.roles." + ask["roleid"]
        gains = {"nowRate": rate, "nowScoce": score + hit, "gens": {ask["roleid"]: {}},
                 "calcPMKScore": {"guanScore": score, "hitScore": hit}}
        for row in stage["reword"][0]:
            kind, amount = number(row["type"]), row["num"]
            if kind == GOLD:
                player.add("0.gameMoney", amount)
                gains["gameMoney"] = amount
            elif kind == EXPERIENCE:
                player.add(hero + ".exp", amount)
                needed = self.content.tables["pubinfo"]["levelExp"]
                reached = sum(least <= player.get(hero + ".exp") for least in needed) - 1
                most = self.content.tables["roleCon"][ask["roleid"]]["maxLevel"]
                player.set(hero + ".level", min(reached, most))
                gains["gens"][ask["roleid"]]["exp"] = amount
            elif kind == SOULS:
                player.add(hero + ".dress.dress0.soul", amount)
                gains["gens"][ask["roleid"]]["soul"] = amount
        player.add("0.tl", -min(stage["costLife"], player.get("0.tl")))
        here = f"6.story.g{group}_i{instance}"
        player.set(here + ".bastJudge", str(min(rate, number(player.get(here + ".bastJudge", rate)))))
        better = max(0, score + hit - player.get(here + ".nowScoce", 0))
        player.add(here + ".nowScoce", better)
        player.add(f"6.story.s{group}", better)  # the chapter's, for its ranking
        if (group, instance) > (number(player.get("7.war.now_g")), number(player.get("7.war.now_i"))):
            player.set("7.war.now_g", str(group))
            player.set("7.war.now_i", str(instance))
        return gains


# ---- The chat: a TCP port of its own, with frames of big-endian numbers

FRAME = ">BHIIB"  # 6, bytes of the whole, a number that may stay 0, the time, what it is
SAY, ENTER, ENTERED, SAID = 1, 9, 11, 12


class Chat:
    """Everybody hears what one says to all. Guilds and whispers have numbers of their own."""

    def __init__(self, players):
        self.players, self.guests = players, {}

    async def serve(self, place):
        async with await asyncio.start_server(self.welcome, sock=place) as server:
            await server.serve_forever()

    async def welcome(self, reader, writer):
        uid = ""
        try:
            while True:
                _, size, _, _, code = struct.unpack(FRAME, await reader.readexactly(12))
                texts = (await reader.readexactly(size - 12)).split(b"\0", 4)  # each ends with a zero
                if code == ENTER:
                    uid = self.known(*texts[1:])
                    self.guests[uid] = writer
                    self.tell(writer, ENTERED, bytes(4))
                elif code == SAY and uid:
                    name = self.players.kept["records"][uid]["4"]["nickName"]
                    said = b"\0".join([uid.encode(), base64.b64decode(name), texts[0], b""])
                    for guest in list(self.guests.values()):
                        self.tell(guest, SAID, said)
        except (EOFError, OSError, LookupError, TypeError, ValueError, struct.error):
            pass  # he has gone, or is none of ours
        if self.guests.get(uid) is writer:
            del self.guests[uid]
        writer.close()

    def known(self, uid, name, _, proof):
        """Five bytes prove that he knows his session, which doesn't travel here."""
        uid = uid.decode()
        session = hashlib.sha256(self.players.kept["sessions"][uid]["mark"].encode()).hexdigest()
        digest = md5(uid + base64.b64encode(name).decode() + session + KEY)
        if proof[:5] != bytes.fromhex(digest[:10]):
            raise ValueError("a stranger")
        return uid

    def tell(self, guest, code, payload):
        guest.write(struct.pack(FRAME, 6, 12 + len(payload), 0, int(time.time()), code) + payload)
        if guest.transport.get_write_buffer_size() > 1 << 18:  # he doesn't listen any more
            guest.transport.abort()


# ---- The addresses

class Door(BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    disable_nagle_algorithm = True  # else each answer waits 40 ms
    timeout = 150  # longer than clients keep a connection: who is hung up on as he asks isn't heard
    most = 1 << 20  # bytes of a form

    def do_GET(self):
        path = urllib.parse.urlsplit(self.path).path
        self.tell(path)
        if path == "/servers.json":
            return self.send(json.dumps(self.server.list).encode())
        if path == "/ok.txt":
            return self.send(b"ok")
        if path == "/socket.xml":
            return self.send(self.server.chat.encode())
        pack = self.server.game.content.pack(path.removeprefix("/packs/"))
        self.send(pack or b"", 200 if pack else 404)

    def do_POST(self):
        path = urllib.parse.urlsplit(self.path).path
        length = number(self.headers.get("Content-Length"))
        if not 0 <= length <= self.most:
            self.close_connection = True
            return self.send(b"", 413)
        body = self.rfile.read(length).decode(errors="replace")
        form = dict(urllib.parse.parse_qsl(body, keep_blank_values=True, max_num_fields=100))
        self.tell(path, form)
        game = self.server.game
        answers = {
            "/reg.php": lambda: game.players.register(form.get("username", ""), form.get("password", "")),
            "/getsession.php": lambda: game.players.sign_in(form, game.content),
            "/logic.php": lambda: game.answer(form)}
        if path not in answers:  # errors and counts come here, too
            return self.send(b"")
        try:
            with self.server.lock:
                reply = answers[path]()
        except Exception:  # the player is told, and the others play on
            traceback.print_exc()
            reply = {"msg": "err", "error": "服务器出错了，请稍后再试。"}
        self.send(zlib.compress(json.dumps(reply).encode()))

    def send(self, body, status=200):
        self.send_response(status)
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body)

    def tell(self, path, form=None):
        if not self.server.tells:
            return
        form = dict(form or {})
        if "info" in form:
            try:
                form["info"] = payload_of(form["info"])
            except Refusal:
                pass
        print(path, json.dumps(form, ensure_ascii=False), flush=True)

    def log_message(self, *_):
        pass


def main():
    options = argparse.ArgumentParser(description="A small game server.")
    options.add_argument("--content", default="build/content", help="the folder of tables/ and packs/")
    options.add_argument("--port", type=int, default=8080, help="0 takes any free one")
    options.add_argument("--players", default="players.json", help="the file that keeps them")
    options.add_argument("--address", help="where players reach it, with https, when not on this device")
    options.add_argument("--chat", type=int, default=8081, help="the chat's; 0 takes any free one")
    options.add_argument("--tell", action="store_true",
                         help="prints all that is asked, passwords, too: for whoever writes a server")
    chosen = options.parse_args()
    os.umask(0o077)  # the file holds sessions: nobody else on this machine reads it

    door = ThreadingHTTPServer(("127.0.0.1", chosen.port), Door)
    address = chosen.address or f"http://127.0.0.1:{door.server_port}/"
    door.list = {"servernum": 1, "servername0": "1.夜市", "serverid0": ["1"], "cutinto0": 0,
                 "server0": address, "getsession0": address + "getsession.php",
                 "socketURL0": address + "socket.xml"}
    players = Players(chosen.players)
    door.game = Game(Content(chosen.content, address), players)
    talk = socket.create_server(("" if chosen.address else "127.0.0.1", chosen.chat))
    threading.Thread(target=asyncio.run, args=[Chat(players).serve(talk)], daemon=True).start()
    door.chat = (f"<socket><domain>{urllib.parse.urlsplit(address).hostname}</domain>"
                 f"<port>{talk.getsockname()[1]}</port><tgwhead></tgwhead></socket>")
    door.lock, door.tells, door.daemon_threads = threading.Lock(), chosen.tell, True
    print(address, flush=True)
    try:
        door.serve_forever()
    except KeyboardInterrupt:
        sys.exit(0)


if __name__ == "__main__":
    main()
