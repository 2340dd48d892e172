class Quiz {                       // a panel: its buttons call `answer` by "asScript"
  var right = 0;
  function answer(good) {
    right += good; var ui = SLUIMaker.GetInstance();
    ui.ResetItemShow("quiz", {key: "sum", text: right + " / 3"});
    if (right == 3) { var vine = new TopLeftLeave(); vine.Init(); ui.AddItemToModule("quiz", vine, {key: "vine"}); }
  }
}
