class Coward {                     // an opponent: charges, and runs away when half beaten
  function think(tag) {
    var scene = SceneManager.getInstance(); var me = scene.GetObject(tag); var keys = me.input;
    var right = (keys.enemy.x > me.x) == (me.life > me.maxLife / 2);
    keys.ActiveOneAiCtrl({right: {isPressed: right, value: 1}, left: {isPressed: !right, value: 1},
                          a: {isPressed: keys.enemyDistance < 90, value: 1}});
  }
}
