class Duel {                       // a level: won when three have fallen, lost when the hero has
  var stage; var fallen = 0;
  function gameClass() { return "GameCopyFightUI"; }
  function GetGameInfo() {         // all that a level has; `make_content fields` lists it
    return {id: "duel", userInput: "GameUserInputDeviceFight2D",
      gameLevel: {scene: {id: "arena1", strong: {master: {showType: "now", x: 900}}},
        monster: [cat("first", 1180, 290), cat("second", 1260, 350), cat("third", 1340, 250)]},
      monsters: {grunt: {id: "grunt", url: "res/world/role/grunt", input: "ArcadeInput", groupID: "monster",
        isAttack: 1, isBeAttacked: 1, useShadow: 3, lightPicker: true, lightShadows: true,
        speed: 7, life: 60, attack: 7, defence: 0}}};
  }
  function cat(id, x, z) {
    return {id: id, className: {mode: 0, idArr: ["grunt"]}, character: "grunt", showType: "now", x: x, y: 0, z: z};
  }
  function Init(stage) { this.stage = stage; stage.addEventListener(WorldEvent.DIE, onDie); }
  function onDie(event) {
    if (event.data.target == event.data.uid) { stage.DoActionArr([{type: "failed", delay: 20}], event.data); return; }
    fallen++;
    if (fallen == 3) { stage.DoActionArr([{type: "win"}], event.data); }
  }
}
